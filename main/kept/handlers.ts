import type { Shell } from '@vondrel/shell';
import { keepLateAnswers } from '../ai/lateAnswers';
import { messageOf } from '../registry/answers';
import type { HandlersOf } from '../registry/bind';
import { push } from '../windows/push';
import { openKept } from './kept';

const DAMAGED = {
  type: 'warning',
  title: '草稿文件已损坏',
  message:
    '保存草稿和标签的文件已损坏，能读出的内容都已恢复，没有保存的内容可能少了一部分；档案库不受影响。',
} as const;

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
