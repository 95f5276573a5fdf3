import { errMsg } from '@vondrel/bridge';
import { type StudyIntent, useActions, useApp } from '../../../app';
import type { EntryPack, StudyFacts } from '../../../charts/studyFacts';
import { asShown } from '../../../lib/chinese/display';
import { useOneAtATime } from '../../../lib/useOneAtATime';
import { readSetting } from '../../../settings/table';
import { useDialog } from '../../../ui/DialogProvider';
import { type NotedChart, saveStudyNote } from './saveStudyNote';
import { StudyFloat } from './StudyFloat';
import type { StudyPopup } from './StudyPopup';

interface ElementStudyProps {
  popup: Pick<StudyPopup<unknown>, 'close' | 'enter' | 'leave'>;
  at: { x: number; y: number };
  facts: StudyFacts;
  noted: NotedChart;
  /** The whole chart in one line. `chartCtx` is the chart itself, if the study panel lacks it. */
  oneLiner: string;
  chartCtx?: StudyIntent['chartCtx'];
}

/** The study pop-up with its buttons. */
export function ElementStudy(props: ElementStudyProps) {
  const { popup, at, facts, noted, oneLiner, chartCtx } = props;
  const hasPanel = useApp((app) => readSetting(app.settings, 'mingpan.study.showStudy'));
  const isMainWindow = useApp((app) => app.isMainWindow);
  const { setStudyIntent, setRightDock, setKbEntryFocus, setPage } = useActions();
  const { alert, confirm } = useDialog();
  const runOne = useOneAtATime();

  async function save(shown: StudyFacts) {
    try {
      const was = await saveStudyNote(shown, noted, () =>
        confirm(
          '这条笔记可能改写过。再存会换成现在的盘面内容，原来的标题、标签和文字不再保留。确定覆盖？',
        ),
      );
      if (was === 'kept') return;
      await alert(
        was === 'known'
          ? '笔记已更新（同盘同元素）'
          : '已存入个人笔记：可到「知识库 → 我的笔记」查看 / 编辑 / AI 讲解',
      );
    } catch (error) {
      await alert(`存笔记失败：${errMsg(error)}`);
    }
  }

  function study(shown: StudyFacts) {
    popup.close();
    setStudyIntent({ ...intentOf(shown, oneLiner), carryZiwei: chartCtx !== undefined, chartCtx });
    setRightDock('study');
  }

  function openPack({ assetId, name }: EntryPack) {
    popup.close();
    setKbEntryFocus({ assetId, name, from: 'chart' });
    setPage('kb');
  }

  return (
    <StudyFloat
      x={at.x}
      y={at.y}
      facts={facts}
      onClose={popup.close}
      onHoverEnter={popup.enter}
      onHoverLeave={popup.leave}
      onSaveNote={(shown) => void runOne(() => save(shown))}
      onStudy={hasPanel ? study : undefined}
      onOpenPack={isMainWindow ? openPack : undefined}
    />
  );
}

/** A question about one element. The user can edit it before it is sent. */
function intentOf({ title, subtitle, factLines }: StudyFacts, oneLiner: string): StudyIntent {
  const place = subtitle && `（${subtitle.replace(' · ', ' ')}）`;
  const heading = [title, subtitle].filter(Boolean).join(' · ');
  return {
    question: asShown(`结合命盘解读「${title}」${place}`),
    elementFacts: [oneLiner, `【${heading}】`, ...factLines].filter(Boolean).join('\n'),
  };
}
