/*
 * Builds the main window around the page named in the application state and hosts the dialogs and
 * listeners that must outlive a change of page. Update events go into one reducer here, and the
 * about dialog and the update dialog both act on it. A page that stays open long enough clears the
 * records of failed and hung pages.
 */
import { useEffect, useReducer, useState } from 'react';
import { useApp } from '../app';
import { noteOpening } from '../app/session';
import { loadLater } from '../ui/loadLater';
import { useUpdate } from './about/useUpdate';
import { forgetPageFailures } from './failedPages';
import { useReturnedTabs } from './float/useReturnedTabs';
import { LoginHost } from './login/LoginHost';
import { QimenMergeBridge } from './QimenMergeBridge';
import { PAGES } from './pages';
import { Sidebar } from './sidebar/Sidebar';
import { useKeepFailure } from './useKeepFailure';
import { useLoadedPage } from './useLoadedPage';
import { useShownScript } from './useShownScript';
import { useUnreadPoll } from './useUnreadPoll';
import './Shell.css';

/** A page that has been open this long is no longer treated as failed or hung. */
const SOUND_AFTER_MS = 5000;

const AboutDialog = loadLater(async () => (await import('./about/AboutDialog')).AboutDialog);
const BirthUpdates = loadLater(async () => (await import('../archive/BirthUpdates')).BirthUpdates);
const UpdateDialog = loadLater(async () => (await import('./about/UpdateDialog')).UpdateDialog);

/** The frame of the main window: the sidebar and one page. */
export function Shell() {
  const page = useApp((app) => app.page);
  const [showAbout, setShowAbout] = useState(false);
  // Held here and not in the dialog, so that events are followed while the dialog is closed and a
  // failed download can open it.
  const [update, actOnUpdate] = useUpdate();
  // The count is part of the page's React key. Raising it unmounts the page and builds it again
  // with fresh local state, even if the page stays the same.
  const [beginning, beginAnew] = useReducer((count: number) => count + 1, 0);

  useEffect(() => {
    const timer = setTimeout(() => {
      forgetPageFailures();
      noteOpening(null);
    }, SOUND_AFTER_MS);
    // Leaving a page before the time is up cancels its timer, so a short visit does not clear the
    // records.
    return () => clearTimeout(timer);
  }, [page]);

  useKeepFailure();
  useShownScript();
  useUnreadPoll();
  useReturnedTabs();
  const shown = useLoadedPage(page);
  const title = shown ? PAGES[shown.key].title : undefined;
  // `open` comes before the request. It turns an old `error` phase back into `downloading`, and an
  // error of the new try can then still show.
  const bringUpdate = () => {
    actOnUpdate({ type: 'open' });
    // A failure is also reported as an event.
    desk.updater.download().catch(() => {});
  };
  return (
    <div className="shell">
      <QimenMergeBridge />
      <BirthUpdates />
      <Sidebar onOpenAbout={() => setShowAbout(true)} onBeginAnew={beginAnew} />
      <main className="shell-page" aria-label={title}>
        {shown && <shown.component key={`${shown.key} ${beginning}`} />}
      </main>
      <LoginHost />
      {showAbout && <AboutDialog onClose={() => setShowAbout(false)} onUpdate={bringUpdate} />}
      {update.isShown && <UpdateDialog update={update} act={actOnUpdate} />}
    </div>
  );
}
