import { useEffect } from 'react';
import { type ChartTab, useApp } from '../../app';
import { BaziPanel } from '../../charts/bazi/BaziPanel';
import type { LuckMonth } from '../../charts/bazi/luck';
import type { BaziStudyTarget } from '../../charts/bazi/targets';
import type { StudyHoverEvent } from '../../charts/useStudyHover';
import { useBoardStudy } from './explain/useBoardStudy';
import { loadLater } from '../../ui/loadLater';

const BaziStudy = loadLater(async () => (await import('./explain/BaziStudy')).BaziStudy);

/**
 * The luck period that the user picked. It is kept outside the component, so that the board looks
 * the same after a visit to another page. Another chart starts with today.
 */
let kept: { tabId: string; luck: LuckMonth } | undefined;

export function BaziBoard({ tab }: { tab: ChartTab }) {
  const settings = useApp((app) => app.settings);
  const { studyOn, popup } = useBoardStudy<StudyHoverEvent<BaziStudyTarget>>(tab.id);
  const { id } = tab;
  useEffect(() => {
    if (kept?.tabId !== id) kept = undefined;
  }, [id]);
  return (
    <>
      <div className="bazi-canvas" key={id}>
        <BaziPanel
          person={tab.person}
          settings={settings}
          startLuck={kept?.tabId === id ? kept.luck : undefined}
          onLuck={(luck) => {
            kept = luck && { tabId: id, luck };
          }}
          studyOn={studyOn}
          onStudyHover={popup.follow}
          onStudyProbe={popup.keep}
        />
      </div>
      {studyOn && <BaziStudy popup={popup} settings={settings} tab={tab} />}
    </>
  );
}
