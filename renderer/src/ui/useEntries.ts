import { type FormEvent, useRef } from 'react';

interface Entries {
  onInput: (event: FormEvent<HTMLDialogElement>) => void;
  /** Whether something that the user has entered still stands in the dialog. */
  hasEntries: () => boolean;
}

/** Notices what the user enters in a dialog, whatever fields it has. */
export function useEntries(): Entries {
  const used = useRef(new Set<Element>());
  return {
    onInput({ target, currentTarget }) {
      const field = target as Element;
      // Another dialog may lie within this one.
      const isOwn = field.closest('dialog') === currentTarget;
      if (isOwn && !field.matches('[type=search]')) used.current.add(field);
    },
    hasEntries: () => [...used.current].some(isFilled),
  };
}

/** A list empties or removes the field of a name once it has taken the name over. */
const isFilled = (field: Element) =>
  field.isConnected && (!('value' in field) || field.value !== '');

/** Tells the dialog of a choice that was made without a field of the web view. */
export const tellEntry = (element: Element | null): void =>
  void element?.dispatchEvent(new Event('input', { bubbles: true }));
