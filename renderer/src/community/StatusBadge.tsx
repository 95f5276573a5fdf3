import type { StatusStyle } from './model/status';
import './badges.css';

interface StatusBadgeProps {
  text: string;
  style?: StatusStyle;
}

/** How a topic or a response stands. */
export const StatusBadge = ({ text, style = '' }: StatusBadgeProps) => (
  <span className="badge status-badge" data-state={style || undefined}>
    {text}
  </span>
);

/** What a topic is about. */
export const FieldTag = ({ field, text }: { field?: string; text: string }) => (
  <span className="badge status-badge" data-field={field}>
    {text}
  </span>
);
