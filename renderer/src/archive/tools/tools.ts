/** The tools for charts. Each opens in a dialog. */
export type ChartTool = 'fantui' | 'zizhan' | 'ganzhiYear';

/**
 * Events on the window: `ToolButton` dispatches them, and `ChartEntryDialogs` opens the dialogs.
 */
export const OPEN_EVENTS: Readonly<Record<ChartTool, string>> = {
  fantui: 'topbar:open-fantui',
  zizhan: 'topbar:open-zizhan',
  ganzhiYear: 'topbar:open-ganzhi-year',
};
