/*
 * Defines the inbox categories and the icon for each message type. The tabs and the request filter
 * both use `CATS`, while the rows look up their icon by the numeric type.
 */
import type { ReactNode } from 'react';
import { CoinIcon, icon } from '../../ui/icons';

/**
 * A null type means no filter, and its tab shows the total of unread messages. `as const` keeps
 * the keys literal, so that `CategoryKey` is a union of them and not just string.
 */
export const CATS = [
  { key: 'ALL', label: '全部', msgType: null },
  { key: 'REPLY', label: '回复', msgType: 5 },
  { key: 'TIP', label: '打赏', msgType: 1 },
  { key: 'STATUS', label: '状态', msgType: 7 },
  { key: 'CREDIT', label: '积分', msgType: 10 },
  { key: 'SYSTEM', label: '系统', msgType: 4 },
] as const;

export type CategoryKey = (typeof CATS)[number]['key'];

const Gift = icon(
  <path d="M2.5 5.5h11v2.7h-11ZM3.5 8.2v5.3h9V8.2M8 5.5v8M8 5.5C4 5.5 4.3 2.2 6.2 2.5 7.5 2.7 8 5.5 8 5.5s.5-2.8 1.8-3C11.7 2.2 12 5.5 8 5.5Z" />,
);
const Thumb = icon(
  <path d="M2.5 7.2h2.3v6.3H2.5ZM4.8 7.2 7.6 2.5c1.2 0 1.8.9 1.6 2L8.8 6.5h3.4c.9 0 1.5.8 1.3 1.6l-1.1 4.3c-.2.7-.7 1.1-1.4 1.1H4.8" />,
);
const Note = icon(
  <>
    <path d="M2 4.5h12v7H2ZM4.5 8h.01M11.5 8h.01" />
    <circle cx="8" cy="8" r="1.6" />
  </>,
);
const Horn = icon(<path d="M3 6.3h2.2L11 3.3v9L5.2 9.6H3ZM5.2 9.6l.9 3.4h1.7L7 10.4M13 6.5v2.6" />);
const Bubble = icon(
  <path d="M2.5 4.2c0-.6.4-1 1-1h9c.6 0 1 .4 1 1v5.6c0 .6-.4 1-1 1H7.3L4.5 13.2v-2.4h-1c-.6 0-1-.4-1-1ZM5.5 7h5" />,
);
const Board = icon(
  <path d="M5.8 3.5H3.7v10h8.6v-10h-2.1M5.8 2.5h4.4v2H5.8ZM6 8.3l1.4 1.4L10.2 7" />,
);
const Letter = icon(<path d="M2.5 4h11v8h-11ZM2.5 4.5 8 9l5.5-4.5" />);

/**
 * Covers more types than the tabs do: 2 and 6, for example, have an icon but no category of their
 * own.
 */
const ICONS: Readonly<Record<number, () => ReactNode>> = {
  1: Gift,
  2: Thumb,
  3: Note,
  4: Horn,
  5: Bubble,
  6: Bubble,
  7: Board,
  8: Board,
  9: Board,
  10: CoinIcon,
  11: CoinIcon,
  12: CoinIcon,
  13: CoinIcon,
};

/** What kind of message it is. */
export function KindIcon({ msgType }: { msgType: number }) {
  // A type without an entry, such as 14, gets the letter. The capital in `Kind` matters, as JSX
  // would take a lowercase name for an HTML tag.
  const Kind = ICONS[msgType] ?? Letter;
  return <Kind />;
}
