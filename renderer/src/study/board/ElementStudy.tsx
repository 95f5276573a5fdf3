import { errMsg } from '@vondrel/bridge';
import type { StudyFacts } from '../../charts/studyFacts';
import { useDialog } from '../../ui/DialogProvider';
import { saveStudyNote } from './saveStudyNote';
import { StudyFloat } from './StudyFloat';
import type { StudyPopup } from './StudyPopup';

interface ElementStudyProps {
  popup: Pick<StudyPopup<unknown>, 'close' | 'enter' | 'leave'>;
  at: { x: number; y: number };
  facts: StudyFacts;
  /** The saved person whose chart it is. */
  personUid?: string;
}

/** The study pop-up with what can be done in it. */
export function ElementStudy({ popup, at, facts, personUid }: ElementStudyProps) {
  const { alert } = useDialog();

  async function save(shown: StudyFacts) {
    try {
      const was = await saveStudyNote(shown, personUid);
      await alert(
        was === 'known'
          ? '笔记已更新（同盘同元素）'
          : '已存入个人笔记：可到「知识库 → 我的笔记」查看 / 编辑 / AI 讲解',
      );
    } catch (error) {
      await alert(`存笔记失败：${errMsg(error)}`);
    }
  }

  return (
    <StudyFloat
      x={at.x}
      y={at.y}
      facts={facts}
      onClose={popup.close}
      onHoverEnter={popup.enter}
      onHoverLeave={popup.leave}
      onSaveNote={(shown) => void save(shown)}
    />
  );
}
