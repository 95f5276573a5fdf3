import { useApp } from '../../app';
import { EmptyWorkspace } from '../../archive/EmptyWorkspace';
import { BaziWorkspace } from './BaziWorkspace';
import { Tabbar } from './Tabbar';
import { Topbar } from './Topbar';
import { ZiweiWorkspace } from './ZiweiWorkspace';
import './chart.css';

/** The page of the open charts; `compact` in a floating window, which has only tabs and boards. */
export function ChartCenter({ compact = false }: { compact?: boolean }) {
  return (
    <div className="chart-page">
      {!compact && <Topbar />}
      <Tabbar />
      <Workspace compact={compact} />
    </div>
  );
}

function Workspace({ compact }: { compact: boolean }) {
  const tab = useApp((app) => app.activeTab);
  const settingsReady = useApp((app) => app.settingsReady);
  if (!tab) return <EmptyWorkspace />;
  // Before that nobody knows in which style the user wants it.
  if (!settingsReady) return null;
  return tab.shushu === 'ziwei' ? (
    <ZiweiWorkspace tab={tab} compact={compact} />
  ) : (
    <BaziWorkspace tab={tab} compact={compact} />
  );
}
