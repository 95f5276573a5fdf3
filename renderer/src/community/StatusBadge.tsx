import type { StatusStyle } from './model/status';
import './badges.css';

interface StatusBadgeProps {
  text: string;
  style?: StatusStyle;
}

/** The status of a topic or a response. */
export const StatusBadge = ({ text, style = '' }: StatusBadgeProps) => (
  <span className="badge status-badge" data-state={style || undefined}>
    {text}
  </span>
);

/** The field that a topic belongs to. */
export const FieldTag = ({ field, text }: { field?: string; text: string }) => (
  <span className="badge status-badge" data-field={field}>
    {text}
  </span>
);
