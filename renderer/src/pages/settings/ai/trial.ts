import type { AiProvider } from '@vondrel/bridge';
import type { Providers } from './providers';

/** What was stored before the form changed it. */
interface Before {
  id: string;
  provider?: AiProvider;
  /** Null if there was no key; undefined until the form has stored one. */
  key?: string | null;
}

let last: Promise<unknown> = Promise.resolve();

/**
 * Runs the steps one after the other, so that a form starts with what the previous one has
 * restored.
 */
function inTurn<Answer>(step: () => Promise<Answer>): Promise<Answer> {
  const turn = last.then(step);
  last = turn.catch(() => {});
  return turn;
}

/**
 * Stores the provider of an open form, because only a stored provider can be tested. If the user
 * cancels the form, the old state is restored.
 */
export function createTrial(providers: Providers) {
  let before: Before | undefined;

  async function undo(): Promise<void> {
    const was = before;
    before = undefined;
    if (!was) return;
    // A provider that was deleted meanwhile isn't restored.
    const isThere = providers.read().config.providers.some(({ id }) => id === was.id);
    if (isThere) await (was.provider ? providers.put(was.provider) : providers.remove(was.id));
    if (was.key === null) await desk.byok.deleteKey(was.id);
    else if (was.key !== undefined) await desk.byok.saveKey(was.id, was.key);
    await providers.refreshKeys();
  }

  return {
    /** The id under which the form has stored its provider. */
    id: () => before?.id,

    /**
     * Stores the key first: if that fails, nothing else changes. `isForGood` means that the user
     * saved the form; the provider then also becomes the one that answers.
     */
    store: (provider: AiProvider, key: string, isForGood = false) =>
      inTurn(async () => {
        const { id } = provider;
        if (before && before.id !== id) await undo();
        before ??= { id, provider: providers.read().config.providers.find((one) => one.id === id) };
        if (key) {
          if (before.key === undefined) before.key = await desk.byok.loadKey(id);
          await desk.byok.saveKey(id, key);
        }
        await providers.put(provider, isForGood);
        if (isForGood) before = undefined;
        await providers.refreshKeys();
      }),

    takeBack: () => inTurn(undo),

    /** The stored key. Waits until a cancelled form has restored it. */
    loadKey: (id: string) => inTurn(() => desk.byok.loadKey(id)),
  };
}
