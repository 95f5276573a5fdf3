export const PAGE_KEYS = [
  'chart',
  'liuyao',
  'qimen',
  'home',
  'recent',
  'library',
  'kb',
  'study',
  'market',
  'myassets',
  'bookread',
  'settings',
  'plaza',
  'certification',
  'message',
  'profile',
  'help',
] as const;

/** All pages. `frame/pages.ts` has those that are built. */
export type PageKey = (typeof PAGE_KEYS)[number];
