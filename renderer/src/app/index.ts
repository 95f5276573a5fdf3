export { AppProvider, useActions, useApp, useReadApp } from './AppProvider';
export { PageLink } from './PageLink';
export { useOnline } from './useOnline';
export { usePageUser } from './usePageUser';
export { type Pagination, usePagination } from './usePagination';
export { chosenShushu, defaultShushu } from './chosenShushu';
export type { PageKey } from './pageKeys';
export type { AppState } from './state';
export type * from './types';
