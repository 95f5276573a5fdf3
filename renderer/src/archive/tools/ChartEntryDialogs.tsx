/*
 * Listens on `window` for the open event of each tool and keeps a list of the open ones, in the
 * order of opening. Each entry is rendered as its dialog until that dialog calls `onClose`.
 */
import { type ComponentType, useEffect, useState } from 'react';
import { FanTuiDialog } from './FanTuiDialog';
import { GanZhiYearDialog } from './GanZhiYearDialog';
import { type ChartTool, OPEN_EVENTS } from './tools';
import { ZiZhanDialog } from './ZiZhanDialog';

/**
 * The `Record` type demands a dialog for every `ChartTool`, and the listeners are derived from
 * these keys.
 */
const DIALOGS: Readonly<Record<ChartTool, ComponentType<{ onClose: () => void }>>> = {
  fantui: FanTuiDialog,
  zizhan: ZiZhanDialog,
  ganzhiYear: GanZhiYearDialog,
};
const TOOLS = Object.keys(DIALOGS) as ChartTool[];

/** Shows the dialogs of the tools when they are opened by an event. */
export function ChartEntryDialogs() {
  const [open, setOpen] = useState<readonly ChartTool[]>([]);
  useEffect(() => {
    const listeners = TOOLS.map((tool) => {
      // Returning the same array for an open tool changes nothing and keeps the React keys unique.
      const show = () => setOpen((now) => (now.includes(tool) ? now : [...now, tool]));
      window.addEventListener(OPEN_EVENTS[tool], show);
      return () => window.removeEventListener(OPEN_EVENTS[tool], show);
    });
    return () => listeners.forEach((stop) => stop());
  }, []);
  return open.map((tool) => {
    const Dialog = DIALOGS[tool];
    return <Dialog key={tool} onClose={() => setOpen((now) => now.filter((it) => it !== tool))} />;
  });
}
