import type { AiProvider } from '@vondrel/bridge';
import type { Providers } from './providers';

/** How it was before a form stored something. */
interface Before {
  id: string;
  provider?: AiProvider;
  /** Absent while the form has stored no key. */
  key?: string | null;
}

let last: Promise<unknown> = Promise.resolve();

/** One step after the other, however quickly they are asked for: a form begins where the last ended. */
function inTurn<Answer>(step: () => Promise<Answer>): Promise<Answer> {
  const turn = last.then(step);
  last = turn.catch(() => {});
  return turn;
}

/**
 * What an open form has stored of its provider. A test needs that, since a provider is tested as it is
 * stored; a form that is given up takes it back.
 */
export function createTrial(providers: Providers) {
  let before: Before | undefined;

  async function undo(): Promise<void> {
    const was = before;
    before = undefined;
    if (!was) return;
    // One that was deleted meanwhile stays away.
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
     * The key comes first: where it cannot be kept, nothing else changes. What is stored for good is
     * also the one that answers from now on.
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

    /** The key as it was before any form that was given up. */
    loadKey: (id: string) => inTurn(() => desk.byok.loadKey(id)),
  };
}
