/*
 * Fills the page while no hexagram is open and offers two ways on: casting a new one or loading a
 * saved case. It keeps no state and leaves both to the callbacks.
 */
import { Guide } from '../../ui/Guide';
import { MyCases } from './cases/MyCases';
import '../../archive/EmptyWorkspace.css';

interface EmptyLiuYaoProps {
  onCast: () => void;
  onOpen: (uid: string) => void;
  flash: (text: string) => void;
}

/** The six-line page without a hexagram. */
export function EmptyLiuYao({ onCast, onOpen, flash }: EmptyLiuYaoProps) {
  return (
    <div className="workspace-empty">
      <Guide
        icon={<GuaIcon />}
        title="六爻工作区暂无卦盘"
        text="同一时刻可并存多个卦盘（页签互不影响）；也可直接从下面的「我的案例」载入。"
      >
        <button type="button" className="btn btn-primary" onClick={onCast}>
          ＋ 添加六爻卦盘
        </button>
      </Guide>
      <MyCases onOpen={onOpen} flash={flash} />
    </div>
  );
}

/** 水火既济 */
function GuaIcon() {
  // Six rows, 6.4 apart from 8 to 40: `h32` is an unbroken line, two `h13` with a gap of 6 a
  // broken one.
  return (
    <svg viewBox="0 0 48 48" fill="none" stroke="currentColor" aria-hidden="true">
      <path
        strokeWidth="3"
        d="M8 8h13M27 8h13M8 14.4h32M8 20.8h13M27 20.8h13M8 27.2h32M8 33.6h13M27 33.6h13M8 40h32"
      />
    </svg>
  );
}
