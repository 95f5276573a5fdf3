import { useMemo, useSyncExternalStore } from 'react';
import type { ChartTab } from '../../../app';
import { shownPersonUid } from '../../../app/tabs/chartTabs';
import { hasOwnHour, storedBirth } from '../../../birth/storedBirth';
import type { ZiweiStudyHover } from '../../../charts/ziwei/board/palace/useZiweiStudyHover';
import { chartOneLiner } from '../../../charts/ziwei/chatFacts';
import { buildPalaceFacts, buildStarFacts } from '../../../charts/ziwei/elementFacts';
import type { ChartData } from '../../../charts/ziwei/types';
import { ElementStudy } from './ElementStudy';
import type { StudyPopup } from './StudyPopup';
import { notedChart, studyUid } from './studyUid';

interface ZiweiStudyProps {
  popup: StudyPopup<ZiweiStudyHover>;
  chart: ChartData;
  tab: ChartTab;
}

/** The study pop-up of a Zi Wei board, for the palace or star under the pointer. */
export function ZiweiStudy({ popup, chart, tab }: ZiweiStudyProps) {
  const hover = useSyncExternalStore(popup.subscribe, popup.get);
  const key = studyUid(tab);
  const facts = useMemo(() => hover && factsOf(hover, chart, key), [hover, chart, key]);
  if (!hover || !facts) return null;
  const { uid, name, person } = tab;
  return (
    <ElementStudy
      popup={popup}
      at={hover}
      facts={facts}
      noted={notedChart(tab, chart.rules)}
      oneLiner={chartOneLiner(chart)}
      chartCtx={{
        uid,
        name,
        gender: person.gender,
        bornDate: storedBirth(person, hasOwnHour(person)).bornDate,
        chart,
        ...(uid && !shownPersonUid(tab) && { isStepped: true }),
      }}
    />
  );
}

function factsOf(hover: ZiweiStudyHover, chart: ChartData, uid: string) {
  return hover.kind === 'star'
    ? buildStarFacts(chart, hover.dizhi, hover.starName, uid)
    : buildPalaceFacts(chart, hover.dizhi, uid);
}
