const NARROWEST = 320;
const WIDEST = 760;
/** What a board keeps beside an open panel. */
const DOCK_CANVAS_MIN = 520;

/** The widest panel that leaves the board its room, as far as the window has any. */
export const dockPanelMaxWidth = (row: number, rail: number): number =>
  clampDockPanelWidth(row - rail - DOCK_CANVAS_MIN);

export const clampDockPanelWidth = (width: number, max = WIDEST): number =>
  Math.max(NARROWEST, Math.min(Math.round(width), max, WIDEST));
