import { errMsg } from '@vondrel/bridge';
import { keepText, keptText, parsedText, storeText } from './kept';

const nameOf = (key: string) => `unanswered:${key}`;

/** The page needs this long to show an answer. */
const SHOWN_AFTER_MS = 50;

/** Entries of answered requests. They stay on the disk for a moment, but no longer count. */
const ended = new Map<string, string | null>();

/** The request that was sent under this key and whose result the user has not seen. */
export function openTry<Try extends object>(key: string): Try | undefined {
  const text = keptText(nameOf(key));
  return text === ended.get(key) ? undefined : (parsedText(text) as Try | undefined);
}

/** Resolves when the request is stored on the disk. It must not be sent before. */
export async function keepTry(key: string, next: object): Promise<void> {
  const name = nameOf(key);
  const before = keptText(name);
  try {
    await storeText(name, JSON.stringify(next));
  } catch (failure) {
    // The request is not sent, so the previous entry is restored.
    storeText(name, before).catch(() => {});
    throw new Error(`没有发送：${errMsg(failure)}`, { cause: failure });
  }
}

/** The service has refused the request. */
export const dropTry = (key: string): void => keepText(nameOf(key), null);

/**
 * The service has carried out the request. If the window closes before the user sees that, the user
 * will try again. So the entry stays on the disk until the page has shown the result.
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
