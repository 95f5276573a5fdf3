import { useMemo, useSyncExternalStore } from 'react';
import type { ChartTab } from '../../../app';
import { type BaziCase, buildBaziCase } from '../../../charts/bazi/baziCase';
import { buildBaziCellFacts } from '../../../charts/bazi/cellFacts';
import { buildBaziRelationFacts } from '../../../charts/bazi/relationFacts';
import type { BaziStudyTarget } from '../../../charts/bazi/targets';
import type { StudyHoverEvent } from '../../../charts/useStudyHover';
import type { Settings } from '../../../settings/types';
import { attachThick } from './baziThick';
import { ElementStudy } from './ElementStudy';
import type { StudyPopup } from './StudyPopup';
import { notedChart, studyUid } from './studyUid';
import { useBaziThick } from './useBaziThick';

interface BaziStudyProps {
  popup: StudyPopup<StudyHoverEvent<BaziStudyTarget>>;
  settings: Settings;
  tab: ChartTab;
}

/** The study pop-up of a 八字 board, for the cell or relation under the pointer. */
export function BaziStudy({ popup, settings, tab }: BaziStudyProps) {
  const hover = useSyncExternalStore(popup.subscribe, popup.get);
  const uid = studyUid(tab);
  useBaziThick(tab.id);
  const baziCase = useMemo(
    () => hover && buildBaziCase(tab.person, settings),
    [hover, tab.person, settings],
  );
  const facts = useMemo(
    () => hover && baziCase && factsOf(hover.target, baziCase, uid),
    [hover, baziCase, uid],
  );
  return (
    hover &&
    baziCase &&
    facts && (
      <ElementStudy
        popup={popup}
        at={hover}
        facts={facts}
        noted={notedChart(tab, settings)}
        oneLiner={baziCase.oneLiner}
      />
    )
  );
}

function factsOf(target: BaziStudyTarget, baziCase: BaziCase, uid: string) {
  const facts =
    'kind' in target
      ? buildBaziCellFacts(target, baziCase, uid)
      : buildBaziRelationFacts(target, baziCase, uid);
  return facts?.vocabKey ? attachThick(facts, facts.vocabKey) : facts;
}
