import '../styles/index.css';
import { useEffect } from 'react';
import { createRoot } from 'react-dom/client';
import { AppProvider } from '../app';
import { readAhead } from '../app/readAhead';
import { adoptTabs, loadSession, noteOpening } from '../app/session';
import { DialogProvider } from '../ui/DialogProvider';
import { applyMirroredAppearance } from '../settings/appearance';
import { warmUpSystemFonts } from '../settings/appearance/systemFonts';
import { loadKept } from '../lib/kept';
import { takeOverLocal } from '../lib/keptBefore';
import { installLogForwarding } from '../lib/logForwarding';
import { reportError } from '../lib/reportError';
import { takeOverQuestions } from '../study/view/useKeptDraft';
import { ErrorBoundary } from './ErrorBoundary';
import { leaveFailedPage, notePageFailure } from './failedPages';
import { Shell } from './Shell';
import { loadPage } from './useLoadedPage';

installLogForwarding();
applyMirroredAppearance();
const ahead = readAhead();
await loadKept().catch((error: unknown) => reportError('草稿与标签未能读取', error));
takeOverLocal();
takeOverQuestions();
// A page that has crashed is loaded again, and then the user finds the same one.
const [navigation] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
if (navigation?.type === 'reload') noteOpening(null);
leaveFailedPage();
noteOpening(loadSession().page);
// It lives if it answers the user or can be left.
for (const event of ['keydown', 'pointerdown', 'pagehide'])
  window.addEventListener(event, () => noteOpening(null), true);
requestIdleCallback(warmUpSystemFonts, { timeout: 4000 });

// The last open page is loaded before the first render. If that fails, `useLoadedPage` tries again
// and reports the error.
const leftTabs = desk.window.getLeftTabs().then((left) => {
  // If the session can't be stored, the next start gets these tabs again.
  adoptTabs(left).then(
    () => desk.window.leftTabsAdopted(left.length),
    () => {},
  );
});
await Promise.all([
  ahead,
  loadPage(loadSession().page).catch(() => {}),
  leftTabs.catch((error: unknown) => reportError('独立窗口的标签未能取回', error)),
]);

function Started({ tell }: { tell: () => void }) {
  useEffect(tell, [tell]);
  return null;
}

// This script ends when the window shows something. If it fails before that, an update that has
// just been installed counts as broken.
await new Promise<void>((resolve, reject) => {
  const escape = (error: Error) => {
    const isLeft = notePageFailure() && leaveFailedPage();
    if (!isLeft) reject(error);
    return isLeft;
  };
  createRoot(document.getElementById('root')!).render(
    <ErrorBoundary escape={escape}>
      <DialogProvider>
        <AppProvider isMainWindow>
          <Shell />
        </AppProvider>
      </DialogProvider>
      <Started tell={resolve} />
    </ErrorBoundary>,
  );
});
