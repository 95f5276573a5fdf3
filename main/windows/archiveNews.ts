import type { ArchiveChange } from '@vondrel/bridge';
import type { ShellWindows } from '@vondrel/shell';
import { onArchiveChange } from '../db/changes';
import { push } from './push';

/** Tells every window what has changed in the archive. */
export function tellArchiveNews(windows: Pick<ShellWindows, 'list'>): void {
  onArchiveChange((changes) => {
    for (const window of windows.list()) {
      if (window.hidden) continue;
      for (const [author, { subjects, uids, categories }] of changes) {
        // Nobody has made the contents of another database, even if this window's request opened it.
        const own = author === window && uids !== undefined;
        const change: ArchiveChange = { subjects: [...subjects], own };
        if (uids) change.uids = [...uids];
        if (categories.length > 0) change.categories = categories;
        push(window, 'db.onChanged', change);
      }
    }
  });
}
