import type { ArchiveChange } from '@vondrel/bridge';
import type { ShellWindows } from '@vondrel/shell';
import { onArchiveChange } from '../db/changes';
import { onOutdatedPage } from '../db/pages';
import { push } from './push';

/** Tells every window what has changed in the archive. Loads it anew if another one was opened. */
export function tellArchiveNews(windows: Pick<ShellWindows, 'list'>): void {
  onOutdatedPage(({ window }) => {
    // Fails if the window is closed meanwhile.
    window?.evaluate('location.reload()').catch(() => {});
  });
  onArchiveChange((changes) => {
    for (const window of windows.list()) {
      if (window.hidden) continue;
      for (const [author, { subjects, uids, categories }] of changes) {
        // No window knows what another program has written.
        const own = author === window && uids !== undefined;
        const change: ArchiveChange = { subjects: [...subjects], own };
        if (uids) change.uids = [...uids];
        if (categories.length > 0) change.categories = categories;
        push(window, 'db.onChanged', change);
      }
    }
  });
}
