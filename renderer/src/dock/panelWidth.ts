const DOCK_PANEL_MIN = 320;
const DOCK_PANEL_MAX = 760;
/** What a board keeps beside an open panel. */
const DOCK_CANVAS_MIN = 520;

/** The widest panel that leaves the board its room, as far as the window has any. */
export const dockPanelMaxWidth = (row: number, rail: number): number =>
  clampDockPanelWidth(row - rail - DOCK_CANVAS_MIN);

export const clampDockPanelWidth = (width: number, max = DOCK_PANEL_MAX): number =>
  Math.max(DOCK_PANEL_MIN, Math.min(Math.round(width), max, DOCK_PANEL_MAX));
