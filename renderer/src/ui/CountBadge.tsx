import './CountBadge.css';

/** How many things wait there; nothing when there are none. */
export const CountBadge = ({ count = 0 }: { count?: number }) =>
  count > 0 && <span className="count-badge">{count > 99 ? '99+' : count}</span>;
