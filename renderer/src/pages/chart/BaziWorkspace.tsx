/*
 * Puts the chart of a tab's person into a `ChartFrame` and adds the study part while `studyOn` is
 * set. The panel reports hovering and probing to `popup`, and the study part reads from the same
 * object.
 */
import { lazy, Suspense } from 'react';
import { type ChartTab, useApp } from '../../app';
import { BaziPanel } from '../../charts/bazi/BaziPanel';
import type { BaziStudyTarget } from '../../charts/bazi/targets';
import type { StudyHoverEvent } from '../../charts/useStudyHover';
import { useBoardStudy } from '../../study/board/useBoardStudy';
import { ChartFrame } from './ChartFrame';
import { useOpenedRecord } from './useOpenedRecord';

/**
 * `lazy` expects a default export, so the named one is wrapped. The module is first imported when
 * the study part is first rendered.
 */
const BaziStudy = lazy(async () => {
  const module = await import('../../study/board/BaziStudy');
  return { default: module.BaziStudy };
});

const LABELS = ['八字命理', '四柱', '四柱'];

export function BaziWorkspace({ tab, compact }: { tab: ChartTab; compact: boolean }) {
  const settings = useApp((app) => app.settings);
  const { studyOn, popup } = useBoardStudy<StudyHoverEvent<BaziStudyTarget>>(tab.id);
  useOpenedRecord(tab, null);
  // `Suspense` encloses only the study part, so the chart stays visible while that module loads.
  return (
    <ChartFrame labels={LABELS} compact={compact}>
      <div className="bazi-canvas" key={tab.id}>
        <BaziPanel
          person={tab.person}
          settings={settings}
          studyOn={studyOn}
          onStudyHover={popup.follow}
          onStudyProbe={popup.keep}
        />
      </div>
      {studyOn && (
        <Suspense>
          <BaziStudy popup={popup} settings={settings} tab={tab} />
        </Suspense>
      )}
    </ChartFrame>
  );
}
