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

/** `frame/pages.ts` has the title and the code of each page. */
export type PageKey = (typeof PAGE_KEYS)[number];
