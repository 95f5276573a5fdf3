/*
 * Puts a SidePanel in a box whose width comes from the drag in progress, or else from the stored
 * setting, clamped to the room there is. A ref callback measures that room and keeps `max` up to
 * date. A drag changes local state only, and the setting is written once, when the pointer capture
 * ends.
 */
import { type ComponentProps, useCallback, useState } from 'react';
import { useActions, useApp } from '../app';
import { readSetting } from '../settings/table';
import { SidePanel } from '../ui/SidePanel';
import { clampDockPanelWidth, dockPanelMaxWidth } from './panelWidth';
import './dockPanel.css';

interface DockPanelProps extends ComponentProps<typeof SidePanel> {
  /** A closed panel is hidden and keeps its content. */
  isOpen: boolean;
}

/** A panel beside a board. The user can drag its width, which all panels share. */
export function DockPanel({ isOpen, ...panel }: DockPanelProps) {
  const stored = useApp((app) => readSetting(app.settings, 'mingpan.dock.panelWidth'));
  const { setSettingValue } = useActions();
  const [max, setMax] = useState(Infinity);
  const [drag, setDrag] = useState<{ fromX: number; from: number; width: number } | null>(null);
  const width = drag?.width ?? clampDockPanelWidth(stored, max);

  // The empty dependency list matters: React would detach and attach a new function after each
  // render, and build the observer anew each time.
  const watchRoom = useCallback((element: HTMLElement | null) => {
    const dock = element?.closest('.dock');
    const row = dock?.parentElement;
    const rail = dock?.querySelector('.dock-rail');
    if (!row || !rail) return undefined;
    const measure = () => setMax(dockPanelMaxWidth(row.clientWidth, rail.clientWidth));
    // At once, so that the first frame has the right width.
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(row);
    observer.observe(rail);
    return () => observer.disconnect();
  }, []);

  return (
    <div ref={watchRoom} className="dock-panel" hidden={!isOpen} style={{ width }}>
      <div
        className="dock-resize"
        role="separator"
        aria-orientation="vertical"
        aria-label={`调整 ${panel.title}侧栏宽度`}
        title="拖动调整侧栏宽度（松手后记住）"
        data-dragged={drag ? '' : undefined}
        onPointerDown={(event) => {
          event.preventDefault();
          // Moves keep arriving here after the pointer has left the narrow handle.
          event.currentTarget.setPointerCapture(event.pointerId);
          setDrag({ fromX: event.clientX, from: width, width });
        }}
        onPointerMove={(event) => {
          if (!drag) return;
          // Moving left widens the panel: begun at 1000 with a width of 300, a pointer at 950 asks
          // for 350.
          const wanted = drag.from + drag.fromX - event.clientX;
          setDrag({ ...drag, width: clampDockPanelWidth(wanted, max) });
        }}
        onLostPointerCapture={() => {
          // The capture also ends when the system cancels the pointer, so a drag cannot stay open.
          if (!drag) return;
          setSettingValue('mingpan.dock.panelWidth', String(drag.width));
          setDrag(null);
        }}
      />
      <SidePanel {...panel} />
    </div>
  );
}
