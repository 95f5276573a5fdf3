import type { ReactNode } from 'react';

/** Line icons of 16 units in the colour of the text around them; they grow with it. */
export function icon(drawing: ReactNode) {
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

export const CloseIcon = icon(<path d="m4 4 8 8M12 4l-8 8" />);
export const ChevronLeft = icon(<path d="m10 3.5-4.5 4.5 4.5 4.5" />);
export const ChevronRight = icon(<path d="M6 3.5 10.5 8 6 12.5" />);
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
