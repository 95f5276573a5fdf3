const DOCK_PANEL_MIN = 320;
const DOCK_PANEL_MAX = 760;
/** The minimum width of a board beside an open panel. */
const DOCK_CANVAS_MIN = 520;

/** The maximum width of a panel that leaves the board its minimum, if the window is wide enough. */
export const dockPanelMaxWidth = (row: number, rail: number): number =>
  clampDockPanelWidth(row - rail - DOCK_CANVAS_MIN);

export const clampDockPanelWidth = (width: number, max = DOCK_PANEL_MAX): number =>
  Math.max(DOCK_PANEL_MIN, Math.min(Math.round(width), max, DOCK_PANEL_MAX));
