import '../styles/index.css';
import { createRoot } from 'react-dom/client';
import { AppProvider } from '../app';
import { DialogProvider } from '../ui/DialogProvider';
import { applyMirroredAppearance } from '../settings/appearance';
import { warmUpSystemFonts } from '../settings/appearance/systemFonts';
import { installLogForwarding } from '../lib/logForwarding';
import { ErrorBoundary } from './ErrorBoundary';
import { leaveFailedPage, notePageFailure } from './failedPages';
import { PAGES } from './pages';
import { Shell } from './Shell';

installLogForwarding();
applyMirroredAppearance();
leaveFailedPage();
requestIdleCallback(warmUpSystemFonts, { timeout: 4000 });

createRoot(document.getElementById('root')!).render(
  <ErrorBoundary escape={() => notePageFailure() && leaveFailedPage()}>
    <DialogProvider>
      <AppProvider pages={PAGES.map(({ key }) => key)}>
        <Shell />
      </AppProvider>
    </DialogProvider>
  </ErrorBoundary>,
);
