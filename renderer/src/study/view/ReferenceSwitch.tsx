import { ClipIcon } from '../../ui/icons';
import type { BoundCases } from '../cases/boundCases';
import { useStoreValue } from './useStoreValue';
import './pills.css';

const TIP =
  'AI 解读默认自动引用案例：开 = 每条消息携带主案例整盘事实；关 = 本会话后续提问不带盘（会话级，随会话记忆）';

/** Switches whether charts are sent with questions. */
export function ReferenceSwitch({ cases }: { cases: BoundCases }) {
  const isReferenced = useStoreValue(cases, (state) => state.isReferenced);
  return (
    <button
      type="button"
      className="study-ref-pill"
      aria-pressed={isReferenced}
      title={TIP}
      onClick={() => cases.change({ isReferenced: !isReferenced })}
    >
      <ClipIcon /> 引用案例：{isReferenced ? '●' : '○'}
    </button>
  );
}
