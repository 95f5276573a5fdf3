import { type ChartTab, useApp } from '../../app';
import { BaziPanel } from '../../charts/bazi/BaziPanel';
import type { BaziStudyTarget } from '../../charts/bazi/targets';
import type { StudyHoverEvent } from '../../charts/useStudyHover';
import { useBoardStudy } from '../../study/board/useBoardStudy';
import { loadLater } from '../../ui/loadLater';

const BaziStudy = loadLater(async () => (await import('../../study/board/BaziStudy')).BaziStudy);

export function BaziBoard({ tab }: { tab: ChartTab }) {
  const settings = useApp((app) => app.settings);
  const { studyOn, popup } = useBoardStudy<StudyHoverEvent<BaziStudyTarget>>(tab.id);
  return (
    <>
      <div className="bazi-canvas" key={tab.id}>
        <BaziPanel
          person={tab.person}
          settings={settings}
          studyOn={studyOn}
          onStudyHover={popup.follow}
          onStudyProbe={popup.keep}
        />
      </div>
      {studyOn && <BaziStudy popup={popup} settings={settings} tab={tab} />}
    </>
  );
}
