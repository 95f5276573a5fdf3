import { useEffect } from 'react';
import { type ChartTab, useApp } from '../../app';
import type { PersonInput } from '../../birth/types';
import { BaziPanel } from '../../charts/bazi/BaziPanel';
import type { LuckPicks } from '../../charts/bazi/luck';
import type { BaziStudyTarget } from '../../charts/bazi/targets';
import type { StudyHoverEvent } from '../../charts/useStudyHover';
import { useBoardStudy } from '../../study/board/useBoardStudy';
import { loadLater } from '../../ui/loadLater';

const BaziStudy = loadLater(async () => (await import('../../study/board/BaziStudy')).BaziStudy);

/**
 * The picked luck outlives the page: on the way back from a book the user finds the board as it was.
 * Another chart begins with today.
 */
let kept: { person: PersonInput; picks: LuckPicks } | undefined;

export function BaziBoard({ tab }: { tab: ChartTab }) {
  const settings = useApp((app) => app.settings);
  const { studyOn, popup } = useBoardStudy<StudyHoverEvent<BaziStudyTarget>>(tab.id);
  const { person } = tab;
  useEffect(() => {
    if (kept?.person !== person) kept = undefined;
  }, [person]);
  return (
    <>
      <div className="bazi-canvas" key={tab.id}>
        <BaziPanel
          person={person}
          settings={settings}
          startPicks={kept?.person === person ? kept.picks : undefined}
          onPicks={(picks) => {
            kept = picks && { person, picks };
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
