import { BulbIcon } from '../../ui/icons';
import type { StudyCatalogue } from '../materials/useStudyCatalogue';

interface MaterialsHintProps {
  catalogue: StudyCatalogue;
  /** Set beside a board, where the buttons have shorter labels. */
  isNarrow?: boolean;
}

const MEANING = '参考书决定引用哪些词条语料，技能决定按谁的方法论流程作答。';

/** A hint in an empty conversation about how to get better answers. */
export function MaterialsHint({ catalogue, isNarrow = false }: MaterialsHintProps) {
  const { books, skills, customSkills = [] } = catalogue;
  const hasAny = books.length + skills.length + customSkills.length > 0;
  return (
    <p className="hint">
      <BulbIcon /> {hasAny ? '挂上' : '想解得更准，可以先配'}
      <b>参考书</b>与<b>技能</b>
      {isNarrow ? narrowText(hasAny) : wideText(hasAny)}
    </p>
  );
}

const narrowText = (hasAny: boolean) =>
  hasAny
    ? '解盘更准：「＋ 添加」决定引用哪些词条语料，「＋ 选择」决定按谁的方法论流程作答，挂好后每轮提问自动生效。'
    : `：${MEANING}用「＋ 添加」「＋ 选择」挂上。`;

const wideText = (hasAny: boolean) =>
  hasAny
    ? `后解盘更准：${MEANING}用输入区上方的「＋ 选择书籍」「＋ 选择技能」挂载，挂好后每轮提问自动生效。`
    : `：${MEANING}先到「资源市场」的「AI注入」和「技能」里挑选，再用输入区上方的「＋ 选择书籍」「＋ 选择技能」挂载。`;
