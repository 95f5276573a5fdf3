import { type ReactNode, type RefObject, useEffect, useRef, useState } from 'react';
import { Statusbar } from '../../dock/Statusbar';

interface ChartFrameProps {
  /** For the status bar: the system, the style and the time layer. */
  labels: readonly string[];
  compact: boolean;
  children: ReactNode;
}

/** A chart with its dock, and the status bar of the main window. */
export function ChartFrame({ labels, compact, children }: ChartFrameProps) {
  const row = useRef<HTMLDivElement>(null);
  return (
    <>
      <div className="chart-workspace" ref={row}>
        {children}
      </div>
      {!compact && <ZoomStatusbar labels={labels} row={row} />}
    </>
  );
}

/** The height of a board in the window's default size. */
const FULL_HEIGHT = 753;

function ZoomStatusbar({
  labels,
  row,
}: {
  labels: readonly string[];
  row: RefObject<HTMLElement | null>;
}) {
  const [zoom, setZoom] = useState(100);
  useEffect(() => {
    if (!row.current) return;
    const observer = new ResizeObserver(([entry]) => {
      if (entry) setZoom(Math.round((entry.contentRect.height / FULL_HEIGHT) * 100));
    });
    observer.observe(row.current);
    return () => observer.disconnect();
  }, [row]);
  return <Statusbar labels={labels} zoom={zoom} />;
}
