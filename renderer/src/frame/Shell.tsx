import { useEffect } from 'react';
import { useApp } from '../app';
import { applyGlobalComplex, stopComplexObserver } from '../lib/chinese/display';
import { forgetPageFailures } from './failedPages';
import { LoginHost } from './login/LoginHost';
import { MergeBridge } from './MergeBridge';
import { PAGES } from './pages';
import { Sidebar } from './sidebar/Sidebar';
import { useLoadedPage } from './useLoadedPage';
import { useUnreadPoll } from './useUnreadPoll';
import './Shell.css';

/** How long a page has to stand before it counts as sound again. */
const SOUND_AFTER_MS = 5000;

/** The frame of the main window: the sidebar and one page. */
export function Shell() {
  const page = useApp((app) => app.page);
  const complex = useApp((app) => app.complex);

  useEffect(() => {
    applyGlobalComplex(complex);
    return stopComplexObserver;
  }, [complex]);

  useEffect(() => {
    const timer = setTimeout(forgetPageFailures, SOUND_AFTER_MS);
    return () => clearTimeout(timer);
  }, [page]);

  useUnreadPoll();
  const shown = useLoadedPage(page);
  const title = PAGES.find(({ key }) => key === shown?.key)?.title;
  return (
    <div className="shell">
      <MergeBridge />
      <Sidebar />
      <main className="shell-page" aria-label={title}>
        {shown && <shown.component key={shown.key} />}
      </main>
      <LoginHost />
    </div>
  );
}
