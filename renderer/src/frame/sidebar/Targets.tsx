import { firstClick } from '../../lib/firstClick';
import { CountBadge } from '../../ui/CountBadge';
import type { Target } from './navigation';

export interface TargetsProps {
  targets: readonly Target[];
  isCurrent: (target: Target) => boolean;
  onPick: (target: Target) => void;
  /** The number of unread messages. */
  unread: number;
}

/** The entries of a group, shown below its title or in the flyout. */
export function Targets({ targets, isCurrent, onPick, unread }: TargetsProps) {
  return targets.map((target) => (
    <button
      key={target.label}
      type="button"
      className="sidebar-entry sidebar-child"
      aria-current={isCurrent(target) ? 'page' : undefined}
      onClick={(event) => firstClick(event, () => onPick(target))}
    >
      <span className="sidebar-label">{target.label}</span>
      {target.page === 'message' && <CountBadge count={unread} />}
    </button>
  ));
}
