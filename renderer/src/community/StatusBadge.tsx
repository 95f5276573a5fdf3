import { STUDY_FIELD_LABEL } from '../lib/studyFields';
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

interface FieldTagProps {
  /** Unknown for the topics of the user's own responses. Their texts begin with our label. */
  code?: string;
  text?: string;
}

/** The field that a topic belongs to. */
export function FieldTag({ text = '', code = codeOf(text) }: FieldTagProps) {
  return (
    <span className="field-tag" data-field={code}>
      {text || STUDY_FIELD_LABEL[code] || '其他'}
    </span>
  );
}

const codeOf = (text: string) =>
  Object.keys(STUDY_FIELD_LABEL).find((code) => text.startsWith(STUDY_FIELD_LABEL[code]!)) ?? '';
