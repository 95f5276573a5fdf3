import type { Shell } from '@vondrel/shell';
import { messageOf } from '../registry/answers';
import type { HandlersOf } from '../registry/bind';
import { push } from '../windows/push';
import { openKept } from './kept';

export function keptHandlers({ app, windows }: Pick<Shell, 'app' | 'windows'>): HandlersOf<'kept'> {
  const kept = openKept(app.paths.userData);
  app.onQuit(() => kept.close());
  let isTold = false;
  return {
    getAll: kept.all,
    keep: {
      async fromPage({ window }, key, text) {
        for (const other of windows.list()) {
          if (other !== window && !other.hidden) push(other, 'kept.onChanged', { key, text });
        }
        try {
          await kept.keep(key, text);
          isTold = false;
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
