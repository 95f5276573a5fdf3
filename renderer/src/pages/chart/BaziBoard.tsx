/*
 * Shows the chart of a tab's person, with the study part beside it while `studyOn` is set. The
 * panel's hover and probe events go to `popup`, which the study part receives too, so the two are
 * linked only through it. The picked luck period belongs to the parent.
 */
import { type ChartTab, useApp } from '../../app';
import { BaziPanel } from '../../charts/bazi/BaziPanel';
import type { LuckMonth } from '../../charts/bazi/luck';
import type { BaziStudyTarget } from '../../charts/bazi/targets';
import type { StudyHoverEvent } from '../../charts/useStudyHover';
import { useBoardStudy } from './explain/useBoardStudy';
import { loadLater } from '../../ui/loadLater';

const BaziStudy = loadLater(async () => (await import('./explain/BaziStudy')).BaziStudy);

interface BaziBoardProps {
  tab: ChartTab;
  /** The luck period that the user has picked; undefined for that of today. */
  luck: LuckMonth | undefined;
  /**
   * Undefined is allowed here as well, and means the period of today again.
   */
  onLuck: (luck: LuckMonth | undefined) => void;
}

export function BaziBoard({ tab, luck, onLuck }: BaziBoardProps) {
  const settings = useApp((app) => app.settings);
  const { studyOn, popup } = useBoardStudy<StudyHoverEvent<BaziStudyTarget>>(tab.id);
  // The tab's id is the key, so another tab gets a fresh panel instead of the state of the
  // previous one.
  return (
    <>
      <div className="bazi-canvas" key={tab.id}>
        <BaziPanel
          person={tab.person}
          settings={settings}
          startLuck={luck}
          onLuck={onLuck}
          studyOn={studyOn}
          onStudyHover={popup.follow}
          onStudyProbe={popup.keep}
        />
      </div>
      {studyOn && <BaziStudy popup={popup} settings={settings} tab={tab} />}
    </>
  );
}
