import { useState } from 'react';
import { useApp } from '../../app';
import { EmptyWorkspace } from '../../archive/EmptyWorkspace';
import { ChartWorkspace } from './ChartWorkspace';
import { Tabbar } from './Tabbar';
import { Topbar } from './Topbar';
import './chart.css';

/** The page of the open charts; `compact` in a floating window, which has only tabs and boards. */
export function ChartCenter({ compact = false }: { compact?: boolean }) {
  const tab = useApp((app) => app.activeTab);
  const settingsReady = useApp((app) => app.settingsReady);
  const [isDrawing, setDrawing] = useState(false);
  return (
    <div className="chart-page">
      {!compact && <Topbar isDrawing={isDrawing} onDraw={() => setDrawing(!isDrawing)} />}
      <Tabbar />
      {!tab && <EmptyWorkspace />}
      {/* Until the settings are read, the user's plate style is unknown. */}
      {tab && settingsReady && (
        <ChartWorkspace
          tab={tab}
          compact={compact}
          isDrawing={isDrawing}
          onDrawingEnd={() => setDrawing(false)}
        />
      )}
    </div>
  );
}
