import { type RefObject, useState } from 'react';
import { flushSync } from 'react-dom';
import { asShown } from '../../lib/chinese/display';
import { Menu } from '../../ui/Menu';
import { QUICK_TERMS } from './quickTerms';

/** Menus of terms that the user can insert into the question. */
export function TermMenus({ field }: { field: RefObject<HTMLTextAreaElement | null> }) {
  const [open, setOpen] = useState<{ at: DOMRect; terms: readonly string[]; label: string }>();
  return (
    <>
      {QUICK_TERMS.map(({ label, terms }) => (
        <button
          key={label}
          type="button"
          className="link"
          aria-haspopup="menu"
          onClick={({ currentTarget }) =>
            setOpen({ at: currentTarget.getBoundingClientRect(), terms, label })
          }
        >
          {label}
        </button>
      ))}
      {open && (
        <Menu
          x={open.at.left}
          y={open.at.top - 4}
          label={open.label}
          items={open.terms.map((term) => ({
            label: term,
            onPick: () => {
              // The menu gives the focus back to the button when it disappears.
              flushSync(() => setOpen(undefined));
              insert(asShown(term), field.current);
            },
          }))}
          onClose={() => setOpen(undefined)}
        />
      )}
    </>
  );
}

/** Types the term at the cursor, so that the user can go on typing behind it, and undo it. */
function insert(term: string, field: HTMLTextAreaElement | null): void {
  if (!field) return;
  const before = field.value.slice(0, field.selectionStart);
  field.focus();
  document.execCommand('insertText', false, /\S$/.test(before) ? ` ${term}` : term);
}
