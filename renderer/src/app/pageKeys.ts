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

/** Every page there can be; those that are built stand in the shell's table. */
export type PageKey = (typeof PAGE_KEYS)[number];
