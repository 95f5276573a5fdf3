export { AppProvider, useActions, useApp, useReadApp } from './AppProvider';
export { PageLink } from './PageLink';
export { chosenShushu, defaultShushu } from './chosenShushu';
export type { PageKey } from './pageKeys';
export type { AppState } from './state';
export type * from './types';
