import { randomUUID } from 'node:crypto';
import { existsSync } from 'node:fs';
import { inArchive } from '../db/connection';
import type { Archive } from '../db/connection';
import { saveAnswer } from '../db/dao/chats';
import type { Answered } from '../db/dao/chats';
import type { openKept } from './kept';

const PREFIX = 'answer:';
/** How often we look whether a missing file is back. */
const LOOK_MS = 2000;
/** The pause after a failure with a file that is there, for example because the disk is full. */
const REST_MS = 10_000;

interface Late {
  path: string;
  answered: Answered;
}

let kept: Pick<ReturnType<typeof openKept>, 'all' | 'keep'> | undefined;
let next: NodeJS.Timeout | undefined;

/**
 * Sets the store for answers whose archive can't be written, for example because its file was moved
 * away. They are stored as soon as there is a file at its path again.
 */
export function keepLateAnswers(store: typeof kept): void {
  kept = store;
  storeLateAnswers();
}

export function storeLater({ path }: Archive, answered: Answered): void {
  const late: Late = { path, answered };
  change(PREFIX + randomUUID(), JSON.stringify(late));
  lookIn(LOOK_MS);
}

function storeLateAnswers(): void {
  next = undefined;
  let pause = 0;
  for (const [key, text] of Object.entries(kept?.all() ?? {})) {
    if (!key.startsWith(PREFIX)) continue;
    try {
      const { path, answered } = JSON.parse(text) as Late;
      if (existsSync(path)) {
        inArchive({ path }, () => saveAnswer(answered));
        change(key, null);
      } else pause ||= LOOK_MS;
    } catch (error) {
      console.error('[ai] 回答仍未能存下:', error);
      pause = REST_MS;
    }
  }
  if (pause) lookIn(pause);
}

function lookIn(ms: number): void {
  next ??= setTimeout(storeLateAnswers, ms).unref();
}

function change(key: string, text: string | null): void {
  kept
    ?.keep(key, text)
    .catch((error: unknown) => console.error('[ai] 未存下的回答没有写入草稿文件:', error));
}
