/*
 * Lays out the page of the open charts: the top bar, the tabs, and the board of the active tab or
 * a placeholder without one. This component links the top bar and the workspace, which are
 * siblings: both can change the drawing state, and the caption passes through a shared ref.
 */
import { useRef } from 'react';
import { useApp } from '../../app';
import { EmptyWorkspace } from '../../archive/EmptyWorkspace';
import { useDrawings } from '../../export/draw/useDrawings';
import type { BoardCaption } from '../../export/share/caption';
import { Drawable } from '../../ui/Drawable';
import { TabBoard } from '../../ui/tabs/TabBoard';
import { ChartWorkspace } from './ChartWorkspace';
import { Tabbar } from './Tabbar';
import { Topbar } from './Topbar';
import './chart.css';

/** The page of the open charts; `compact` in a floating window, which has only tabs and boards. */
export function ChartCenter({ compact = false }: { compact?: boolean }) {
  const tab = useApp((app) => app.activeTab);
  const settingsReady = useApp((app) => app.settingsReady);
  const [drawings, draw] = useDrawings('chart', tab?.id ?? '');
  // A ref to a function, so the caption is worked out only when the top bar asks for it. If none
  // is set, as before any workspace exists, the top bar gets a caption without lines.
  const caption = useRef<() => BoardCaption>(null);
  return (
    <div className="chart-page">
      {!compact && (
        <Topbar
          isDrawing={!!drawings}
          onDraw={() => draw(!drawings)}
          caption={() => caption.current?.() ?? { lines: [] }}
        />
      )}
      <Tabbar />
      {!tab && <EmptyWorkspace />}
      {/* Until the settings are read, the user's plate style is unknown. */}
      {tab && settingsReady && (
        <TabBoard tabId={tab.id}>
          <Drawable board={tab}>
            <ChartWorkspace
              tab={tab}
              compact={compact}
              caption={caption}
              drawings={drawings}
              onDrawingEnd={() => draw(false)}
            />
          </Drawable>
        </TabBoard>
      )}
    </div>
  );
}
