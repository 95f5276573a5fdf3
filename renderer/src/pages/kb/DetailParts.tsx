import type { KbEntryRow } from '@vondrel/bridge';
import { hasDraft } from './rowDrafts';

const MOST_TAGS = 8;

interface FactsProps {
  /** Empty values are left out. */
  facts: Readonly<Record<string, string | null | undefined>>;
  tags: readonly string[];
}

/** The line of facts below the heading of an entry. */
export function Facts({ facts, tags }: FactsProps) {
  const known = Object.entries(facts).filter(([, value]) => value);
  if (known.length === 0 && tags.length === 0) return null;
  return (
    <p className="kb-meta">
      {known.map(([name, value]) => (
        <span key={name}>
          {name} {value}
        </span>
      ))}
      {tags.slice(0, MOST_TAGS).map((tag) => (
        <small key={tag} className="badge">
          {tag}
        </small>
      ))}
    </p>
  );
}

interface TextPartProps {
  title: string;
  text: string | null | undefined;
  /** The text comes from an old book. */
  isQuoted?: boolean;
}

export function TextPart({ title, text, isQuoted = false }: TextPartProps) {
  if (!text) return null;
  return (
    <section className={isQuoted ? 'kb-text kb-quote' : 'kb-text'}>
      <h3>{title}</h3>
      <p>{text}</p>
    </section>
  );
}

/** Says that the user has changed the texts of a row and not saved them yet. */
export const UnsavedBadge = ({ row }: { row: Pick<KbEntryRow, 'id'> }) =>
  hasDraft(row) && <small className="badge badge-brand">未保存</small>;

/** Splits the names of a stored row. Chinese keyboards type the wide comma. */
export const partsOf = (text: string | null | undefined): string[] =>
  (text ?? '').split(/[,，]/).filter((part) => part.trim() !== '');
