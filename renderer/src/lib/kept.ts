import { errMsg, type KeptChange } from '@vondrel/bridge';

/**
 * Drafts, open tabs and casts: input that is not saved yet. The main process keeps these texts on
 * the disk. Each window has a copy, which it reads without waiting.
 */
const texts = new Map<string, string>();
const listeners = new Set<(change: KeptChange) => void>();

/** Called once, before the window reads any of the texts. */
export async function loadKept(): Promise<void> {
  let early: KeptChange[] | undefined = [];
  desk.kept.onChanged((change) => {
    if (early) early.push(change);
    else hear(change);
  });
  setKept(await desk.kept.getAll());
  early.forEach(hear);
  early = undefined;
}

export function setKept(all: Readonly<Record<string, string>>): void {
  texts.clear();
  for (const [key, text] of Object.entries(all)) texts.set(key, text);
}

function hear(change: KeptChange): void {
  const { key, text } = change;
  if (keptText(key) === text) return;
  put(key, text);
  for (const listener of listeners) listener(change);
}

function put(key: string, text: string | null): void {
  // `Map` keeps the order of insertion: the latest change comes last.
  texts.delete(key);
  if (text !== null) texts.set(key, text);
}

/** Calls `listener` when another window has changed a text. Returns a function to stop. */
export function onKeptChange(listener: (change: KeptChange) => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export const keptText = (key: string): string | null => texts.get(key) ?? null;

/** What a kept JSON text says. On a damaged disk a text may be garbled; it then counts as missing. */
export function parsedText(text: string | null): unknown {
  try {
    return text === null ? undefined : JSON.parse(text);
  } catch {
    return undefined;
  }
}

export const keptKeys = (): string[] => [...texts.keys()];

/** A null text removes the key. Resolves when the change is on the disk. */
export async function storeText(key: string, text: string | null): Promise<void> {
  put(key, text);
  const answer = await desk.kept.keep(key, text);
  if (!answer.ok) throw new Error(answer.error);
}

let tellFailure: ((reason: string) => void) | undefined;
let isTold = false;

/** The same without waiting, for text that is being typed. A full disk is reported only once. */
export function keepText(key: string, text: string | null): void {
  storeText(key, text).then(
    () => (isTold = false),
    (failure: unknown) => {
      if (isTold || !tellFailure) return;
      isTold = true;
      tellFailure(errMsg(failure));
    },
  );
}

export function onKeepFailure(tell: typeof tellFailure): void {
  tellFailure = tell;
}
