import type { ComponentProps } from 'react';
import { SearchIcon } from './icons';
import './SearchField.css';

/** With fewer rows than that nobody has to search. */
export const SEARCH_MIN_ROWS = 8;

/** Takes what an input takes. */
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
          // It drops the letters of the input method; the web view would empty the whole field.
          if (event.key === 'Escape' && event.nativeEvent.isComposing) event.preventDefault();
          onKeyDown?.(event);
        }}
      />
    </label>
  );
}
