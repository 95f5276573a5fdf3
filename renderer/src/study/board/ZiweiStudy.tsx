import { useMemo, useSyncExternalStore } from 'react';
import type { ChartTab } from '../../app';
import { formatBornDate } from '../../birth/birthTime';
import type { ZiweiStudyHover } from '../../charts/ziwei/board/palace/useStudyHover';
import { chartOneLiner } from '../../charts/ziwei/chatFacts';
import { buildPalaceFacts, buildStarFacts } from '../../charts/ziwei/elementFacts';
import type { ChartData } from '../../charts/ziwei/types';
import { ElementStudy } from './ElementStudy';
import type { StudyPopup } from './StudyPopup';
import { studyUid } from './studyUid';

interface ZiweiStudyProps {
  popup: StudyPopup<ZiweiStudyHover>;
  chart: ChartData;
  tab: ChartTab;
}

/** What a Zi Wei board tells of the palace or star on which the pointer rests. */
export function ZiweiStudy({ popup, chart, tab }: ZiweiStudyProps) {
  const hover = useSyncExternalStore(popup.subscribe, popup.get);
  const uid = studyUid(tab);
  const facts = useMemo(() => hover && factsOf(hover, chart, uid), [hover, chart, uid]);
  if (!hover || !facts) return null;
  const { name, person } = tab;
  return (
    <ElementStudy
      popup={popup}
      at={hover}
      facts={facts}
      personUid={tab.uid}
      oneLiner={chartOneLiner(chart)}
      chartCtx={{
        uid: tab.uid,
        name,
        gender: person.gender,
        bornDate: formatBornDate(person),
        chart,
      }}
    />
  );
}

function factsOf(hover: ZiweiStudyHover, chart: ChartData, uid: string) {
  return hover.kind === 'star'
    ? buildStarFacts(chart, hover.dizhi, hover.starName, uid)
    : buildPalaceFacts(chart, hover.dizhi, uid);
}
