/*
 * Builds the line icons of the interface from one factory. `icon` runs once per drawing while the
 * module loads and returns a component that puts the drawing into a common svg frame. The frame
 * sets the line width, the round ends and the text colour and leaves shapes unfilled, so a drawing
 * holds only geometry in coordinates from 0 to 16. The svg is hidden from screen readers, so a
 * button that shows nothing but an icon needs a label of its own.
 */
import type { ReactNode } from 'react';

/**
 * Makes a line icon from a drawing of 16 × 16 units. It has the colour and the size of the text
 * around it.
 */
export function icon(drawing: ReactNode) {
  // Call `icon` at module level, not while rendering: each call makes a new component type, and
  // React would remount the svg whenever the type changes.
  return function Icon() {
    return (
      <svg
        className="icon"
        viewBox="0 0 16 16"
        fill="none"
        stroke="currentColor"
        strokeWidth="1.4"
        strokeLinecap="round"
        strokeLinejoin="round"
        aria-hidden="true"
      >
        {drawing}
      </svg>
    );
  };
}

/**
 * Pairs after a lower-case letter are relative: `m4 4 8 8` runs from 4,4 to 12,12, and `l-8 8`
 * from 12,4 to 4,12.
 */
export const CloseIcon = icon(<path d="m4 4 8 8M12 4l-8 8" />);
export const ChevronLeft = icon(<path d="m10 3.5-4.5 4.5 4.5 4.5" />);
export const ChevronRight = icon(<path d="M6 3.5 10.5 8 6 12.5" />);
/**
 * After an upper-case M, further pairs are absolute points: 3.5,6, then 8,10.5, then 12.5,6.
 */
export const ChevronDown = icon(<path d="M3.5 6 8 10.5 12.5 6" />);
export const ChevronUp = icon(<path d="M3.5 10 8 5.5l4.5 4.5" />);
/**
 * The handle starts about 4.67 from the centre of a ring of radius 4.25. The width of the strokes
 * closes that small gap.
 */
export const SearchIcon = icon(
  <>
    <circle cx="7" cy="7" r="4.25" />
    <path d="m10.3 10.3 3.2 3.2" />
  </>,
);
export const FoldIcon = icon(<path d="M3.5 3.5 8 8l-4.5 4.5M8.5 3.5 13 8l-4.5 4.5" />);
export const FolderIcon = icon(
  <path d="M2 12.2V4.3c0-.5.4-.9.9-.9h3.2l1.6 1.7h5.4c.5 0 .9.4.9.9v6.2c0 .5-.4.9-.9.9H2.9a.9.9 0 0 1-.9-.9Z" />,
);
/**
 * Shapes are unfilled, so a line behind a knob would show through. The upper line therefore stops
 * at 8.4 and goes on at 12.4, exactly the edges of the circle at 10.4 with radius 2.
 */
export const SettingsIcon = icon(
  <>
    <path d="M2 5h6.4M12.4 5H14M2 11h1.6M7.6 11H14" />
    <circle cx="10.4" cy="5" r="2" />
    <circle cx="5.6" cy="11" r="2" />
  </>,
);
export const ClockIcon = icon(
  <>
    <circle cx="8" cy="8" r="5.75" />
    <path d="M8 4.8V8l2.2 1.4" />
  </>,
);
export const PencilIcon = icon(<path d="M3 13l.6-2.8 7-7 2.2 2.2-7 7L3 13ZM9.2 4.6l2.2 2.2" />);
export const PersonIcon = icon(
  <>
    <circle cx="8" cy="5.4" r="2.6" />
    <path d="M3 13.4c.5-2.6 2.4-3.9 5-3.9s4.5 1.3 5 3.9" />
  </>,
);
export const BellIcon = icon(
  <path d="M3.5 11.5c1-1 1.2-2 1.2-4.2a3.3 3.3 0 0 1 6.6 0c0 2.2.2 3.2 1.2 4.2h-9ZM6.8 13.4a1.3 1.3 0 0 0 2.4 0" />,
);
export const ShareIcon = icon(
  <path d="M8 9.6V2.4M5.4 4.9 8 2.3l2.6 2.6M5 7.4H3.4v6.2h9.2V7.4H11" />,
);
export const BrushIcon = icon(
  <path d="M13.6 2.4c-3.3 1.5-5.6 3.6-7 6.3l1.7 1.7c2.7-1.4 4.8-3.7 6.3-7ZM6 9.3c-1.7 0-2.5 1-2.6 2.3-.1.9-.5 1.5-1.2 1.9 2.2.6 5 .2 5.2-2.7" />,
);
export const CopyIcon = icon(<path d="M5.6 5.6V2.8h7.6v7.6h-2.8M2.8 5.6h7.6v7.6H2.8V5.6Z" />);
export const SaveIcon = icon(<path d="M8 2.5v7.3M5 7l3 3 3-3M2.8 10.8v2.7h10.4v-2.7" />);
export const StopIcon = icon(<rect x="4" y="4" width="8" height="8" rx="1" />);
export const CheckIcon = icon(<path d="m3 8.5 3.2 3.2L13 4.8" />);
export const ListIcon = icon(<path d="M2.5 4.2h11M2.5 8h11M2.5 11.8h11" />);
/**
 * The last segment, `v.01`, has almost no length; its round ends turn it into the dot of the
 * exclamation mark.
 */
export const WarningIcon = icon(
  <path d="M7.3 2.9 1.9 12c-.3.5.1 1.2.7 1.2h10.8c.6 0 1-.7.7-1.2L8.7 2.9a.8.8 0 0 0-1.4 0ZM8 6.4v3M8 11.3v.01" />,
);
/** Marks functions of the AI. */
export const SparkIcon = icon(
  <path d="M7 2.6c.5 3 1.6 4.1 4.6 4.6-3 .5-4.1 1.6-4.6 4.6-.5-3-1.6-4.1-4.6-4.6 3-.5 4.1-1.6 4.6-4.6ZM12.3 10.4v3.2M10.7 12h3.2" />,
);
export const InfoIcon = icon(
  <>
    <circle cx="8" cy="8" r="5.75" />
    <path d="M8 7.4v3.4M8 5.2v.01" />
  </>,
);
export const UndoIcon = icon(<path d="M3 3.2v3.6h3.6M3.3 6.6a5.2 5.2 0 1 1-.3 3" />);
export const StarIcon = icon(
  <path d="m8 2.4 1.7 3.6 3.9.5-2.9 2.7.8 3.9L8 11.2l-3.5 1.9.8-3.9-2.9-2.7 3.9-.5L8 2.4Z" />,
);
export const BookIcon = icon(
  <path d="M8 4.2C6.7 3.2 4.9 2.9 2.5 3v9.3c2.4-.1 4.2.2 5.5 1.2 1.3-1 3.1-1.3 5.5-1.2V3C11.1 2.9 9.3 3.2 8 4.2ZM8 4.2v9.3" />,
);
export const NoteIcon = icon(
  <path d="M3.5 2.5h6.3l2.7 2.7v8.3h-9v-11ZM9.6 2.6v2.8h2.8M5.8 8h4.4M5.8 10.6h4.4" />,
);
export const ClipIcon = icon(
  <path d="m12.9 7.5-5 5a3 3 0 0 1-4.3-4.3l5.3-5.3a2 2 0 0 1 2.9 2.9l-5.2 5.1a1 1 0 0 1-1.4-1.4l4.7-4.7" />,
);
export const CoinIcon = icon(
  <>
    <circle cx="8" cy="8" r="5.5" />
    <path d="M5.8 5.3 8 8l2.2-2.7M8 8v3M6.3 8h3.4M6.3 9.7h3.4" />
  </>,
);
export const BulbIcon = icon(
  <path d="M6 11c0-1.6-2-2.4-2-5a4 4 0 0 1 8 0c0 2.6-2 3.4-2 5H6ZM6.4 13.5h3.2" />,
);
