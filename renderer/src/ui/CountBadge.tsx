import './CountBadge.css';

/** A number on a button or tab; hidden at 0. */
export const CountBadge = ({ count = 0 }: { count?: number }) =>
  count > 0 && <span className="count-badge">{count > 99 ? '99+' : count}</span>;
