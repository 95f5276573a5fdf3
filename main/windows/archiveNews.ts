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
        const change: ArchiveChange = { subjects: [...subjects], own: author === window };
        if (uids) change.uids = [...uids];
        if (categories.length > 0) change.categories = categories;
        push(window, 'db.onChanged', change);
      }
    }
  });
}
