import { type FormEvent, useRef } from 'react';

interface Entries {
  onInput: (event: FormEvent<HTMLDialogElement>) => void;
  /** Tells whether the dialog still contains input of the user. */
  hasEntries: () => boolean;
}

/** Tracks which fields of a dialog the user has changed. */
export function useEntries(): Entries {
  const used = useRef(new Set<Element>());
  return {
    onInput({ target, currentTarget }) {
      const field = target as Element;
      // The event may come from another dialog inside this one.
      const isOwn = field.closest('dialog') === currentTarget;
      if (isOwn && !field.matches('[type=search]')) used.current.add(field);
    },
    hasEntries: () => [...used.current].some(isFilled),
  };
}

/**
 * A changed field no longer counts if it was cleared or removed, as lists do with the field for a
 * new name.
 */
const isFilled = (field: Element) =>
  field.isConnected && (!('value' in field) || field.value !== '');

/** Reports a change in a control that is no native field, so that the dialog counts it as input. */
export const tellEntry = (element: Element | null): void =>
  void element?.dispatchEvent(new Event('input', { bubbles: true }));
