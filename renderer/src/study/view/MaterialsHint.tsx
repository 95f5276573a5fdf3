import { BulbIcon } from '../../ui/icons';
import type { StudyCatalogue } from '../materials/useStudyCatalogue';

/** How answers get better, in an empty conversation. */
export function MaterialsHint({ catalogue }: { catalogue: StudyCatalogue }) {
  const { books, skills, customSkills = [] } = catalogue;
  const hasAny = books.length + skills.length + customSkills.length > 0;
  return (
    <p className="hint">
      <BulbIcon /> {hasAny ? '挂上' : '想解得更准，可以先配'}
      <b>参考书</b>与<b>技能</b>
      {hasAny && '后解盘更准'}
      ：参考书决定引用哪些词条语料，技能决定按谁的方法论流程作答。
      {hasAny && '用输入区上方的按钮挂载，挂好后每轮提问自动生效。'}
    </p>
  );
}
