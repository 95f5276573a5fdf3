import { useState } from 'react';
import type { Draft } from '../../study/view/useKeptDraft';
import { Menu } from '../../ui/Menu';
import { QUICK_TERMS } from './quickTerms';

/** Menus of terms that the user can insert into the question. */
export function TermMenus({ draft }: { draft: Draft }) {
  const [open, setOpen] = useState<{ at: DOMRect; terms: readonly string[]; label: string }>();
  const append = (term: string) => {
    const { text } = draft.get();
    draft.set({ text: text ? `${text} ${term}` : term });
  };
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
          items={open.terms.map((term) => ({ label: term, onPick: () => append(term) }))}
          onClose={() => setOpen(undefined)}
        />
      )}
    </>
  );
}
