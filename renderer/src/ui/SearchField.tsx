import type { ComponentProps } from 'react';
import { SearchIcon } from './icons';
import './SearchField.css';

/** Shorter lists have no search field. */
export const SEARCH_MIN_ROWS = 8;

/** A search field with an icon. Takes the props of `input`. */
export function SearchField({
  onKeyDown,
  ...props
}: ComponentProps<'input'> & { placeholder: string }) {
  return (
    <label className="search">
      <SearchIcon />
      <input
        className="field"
        type="search"
        aria-label="搜索"
        {...props}
        onKeyDown={(event) => {
          // Escape cancels the input method. Without this, the browser would also clear the field.
          if (event.key === 'Escape' && event.nativeEvent.isComposing) event.preventDefault();
          onKeyDown?.(event);
        }}
      />
    </label>
  );
}
