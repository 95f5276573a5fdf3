/** The small tools around a chart; each opens in a dialog. */
export type ChartTool = 'fantui' | 'zizhan' | 'ganzhiYear';

/** Dispatched on the window by whatever offers a tool, heard by the dialogs' host in the page. */
export const OPEN_EVENTS: Readonly<Record<ChartTool, string>> = {
  fantui: 'topbar:open-fantui',
  zizhan: 'topbar:open-zizhan',
  ganzhiYear: 'topbar:open-ganzhi-year',
};
