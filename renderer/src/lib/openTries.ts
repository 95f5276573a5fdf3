import { errMsg } from '@vondrel/bridge';
import { keepText, keptText, storeText } from './kept';

const nameOf = (key: string) => `unanswered:${key}`;

/** The user sees an answer only a moment after it has come. */
const SHOWN_AFTER_MS = 50;

/** Tries that are done, as they still stand on the disk. */
const ended = new Map<string, string | null>();

/** What was sent under this key, and whose answer nobody has seen. */
export function openTry<Try extends object>(key: string): Try | undefined {
  const text = keptText(nameOf(key));
  return text === null || text === ended.get(key) ? undefined : (JSON.parse(text) as Try);
}

/** Resolves when the try is on the disk; only then may it be sent. */
export async function keepTry(key: string, next: object): Promise<void> {
  const name = nameOf(key);
  const before = keptText(name);
  try {
    await storeText(name, JSON.stringify(next));
  } catch (failure) {
    // Nothing is sent, so nothing new is open.
    storeText(name, before).catch(() => {});
    throw new Error(`没有发送：${errMsg(failure)}`, { cause: failure });
  }
}

/** The service has refused it. */
export const dropTry = (key: string): void => keepText(nameOf(key), null);

/**
 * The service has done it. A user whose window ends before it shows that will do it again, so on the
 * disk the try stays open until then.
 */
export function endTry(key: string): void {
  const text = keptText(nameOf(key));
  ended.set(key, text);
  setTimeout(() => {
    if (keptText(nameOf(key)) !== text) return;
    ended.delete(key);
    dropTry(key);
  }, SHOWN_AFTER_MS);
}
