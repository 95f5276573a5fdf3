import type { AppState, LiuYaoTab } from '../../app';

/** For `useApp`: the tab whose hexagram is shown, while there is one. */
export const activeLiuYaoTab = (app: AppState): LiuYaoTab | undefined =>
  app.liuyaoTabs.find(({ id }) => id === app.activeLiuYaoTabId);
