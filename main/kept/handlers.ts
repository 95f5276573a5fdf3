import type { Shell, ShellWindow } from '@vondrel/shell';
import { asNobody, getCurrentDbPath } from '../db/connection';
import { messageOf } from '../lib/failures';
import type { HandlersOf } from '../lib/handlersOf';
import { push } from '../windows/push';
import { openKept } from './kept';
import { keepLateAnswers } from './lateAnswers';
import { isNewText, isNewTextKey, storeNewText } from './newTexts';

const DAMAGED = {
  type: 'warning',
  title: '草稿文件已损坏',
  message:
    '保存草稿和标签的文件已损坏，能读出的内容都已恢复，没有保存的内容可能少了一部分；档案库不受影响。',
} as const;

/**
 * Under this key is the archive in which a new text was begun. Another archive may have the same
 * entry without a text, and must not get it. It is empty for a change of a stored text: a backup in
 * which that text is missing may be put in place under the same name.
 */
const originOf = (key: string) => `archive of ${key}`;

export function keptHandlers({
  app,
  dialogs,
  windows,
}: Pick<Shell, 'app' | 'dialogs' | 'windows'>): HandlersOf<'kept'> {
  let isDamaged = false;
  const kept = openKept(app.paths.userData, () => (isDamaged = true));
  app.onQuit(() => kept.close());
  keepLateAnswers(kept);
  let isTold = false;

  const tellOthers = (sender: ShellWindow | undefined, key: string, text: string | null) => {
    for (const window of windows.list()) {
      if (window !== sender && !window.hidden) push(window, 'kept.onChanged', { key, text });
    }
  };

  function archiveOf(key: string, text: string): string {
    try {
      return isNewText(key, text) ? getCurrentDbPath() : '';
    } catch {
      // The file of the archive is missing or was replaced just now.
      return '';
    }
  }

  async function keep(key: string, text: string | null): Promise<void> {
    const origin = originOf(key);
    const known = kept.textOf(origin) ?? null;
    const done = [kept.keep(key, text)];
    if (isNewTextKey(key) && (text === null) !== (known === null))
      done.push(kept.keep(origin, text && archiveOf(key, text)));
    await Promise.all(done);
  }

  /** Returns true if the text was new and is now stored instead of being a draft. */
  function storeIfNew(key: string): boolean {
    const here = getCurrentDbPath();
    const text = kept.textOf(key);
    const archive = kept.textOf(originOf(key)) ?? here;
    if (text === undefined || archive !== here || !storeNewText(key, text)) return false;
    keep(key, null).catch((error: unknown) => console.error('[kept]', error));
    return true;
  }

  /** What can't be stored now stays a draft. */
  function storeNewTexts(keys: Iterable<string>): void {
    for (const key of keys) {
      try {
        if (storeIfNew(key)) tellOthers(undefined, key, null);
      } catch (error) {
        console.error('[kept] 新写的内容未能存入档案库，仍是草稿：', error);
      }
    }
  }
  // After a crash, they are still drafts.
  asNobody(() => storeNewTexts(Object.keys(kept.all())));

  /** The keys of what was typed in each window. */
  const typedIn = new Map<ShellWindow, Set<string>>();
  function noteTyped(window: ShellWindow, key: string): void {
    if (!typedIn.has(window)) {
      typedIn.set(window, new Set());
      window.onClosed(() => {
        storeNewTexts(typedIn.get(window) ?? []);
        typedIn.delete(window);
      });
    }
    typedIn.get(window)!.add(key);
  }

  return {
    getAll: kept.all,
    storeNew: storeIfNew,
    keep: {
      async fromPage({ window }, key, text) {
        if (window) noteTyped(window, key);
        tellOthers(window, key, text);
        try {
          await keep(key, text);
          isTold = false;
          // At a start, the first window has opened by now and does not hide the box.
          if (isDamaged) void dialogs.showMessageBox({ ...DAMAGED, window });
          isDamaged = false;
          return { ok: true };
        } catch (error) {
          // Logged once, because every further letter fails as well.
          if (!isTold) console.error('[kept] 草稿未能写入磁盘：', error);
          isTold = true;
          return { ok: false, error: messageOf(error) };
        }
      },
    },
  };
}
