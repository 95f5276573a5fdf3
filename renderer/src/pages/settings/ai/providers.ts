import { errMsg } from '@vondrel/bridge';
import type { AiConfig, AiProvider } from '@vondrel/bridge';
import { syncDefault } from './draft';

/** Quick changes of the current model are saved together after this time. */
const SAVE_DELAY_MS = 400;
const SAVE_HINT_MS = 2000;

export interface ProvidersState {
  config: AiConfig;
  isReady: boolean;
  /** Ids of the providers that have a key. */
  keySet: ReadonlySet<string>;
  /** What was just stored, or why it was not. */
  saveHint: string;
}

export type Providers = ReturnType<typeof createProviders>;

/** The user's own providers, as the page shows them. Changes are saved automatically. */
export function createProviders() {
  let state: ProvidersState = {
    config: { version: 1, providers: [] },
    isReady: false,
    keySet: new Set(),
    saveHint: '',
  };
  let changes = 0;
  let waiting: ReturnType<typeof setTimeout> | undefined;
  let fading: ReturnType<typeof setTimeout> | undefined;
  const listeners = new Set<() => void>();

  function set(next: Partial<ProvidersState>): void {
    state = { ...state, ...next };
    for (const listener of listeners) listener();
  }

  /** Shows a success message, which disappears by itself. */
  function say(saveHint: string): void {
    set({ saveHint });
    clearTimeout(fading);
    fading = setTimeout(() => set({ saveHint: '' }), SAVE_HINT_MS);
  }

  async function keysOf({ providers }: AiConfig): Promise<ReadonlySet<string>> {
    const has = await Promise.all(
      providers.map(({ id }) => desk.byok.hasKey(id).catch(() => false)),
    );
    return new Set(providers.filter((_, place) => has[place]).map(({ id }) => id));
  }
  const refreshKeys = async () => set({ keySet: await keysOf(state.config) });

  /** Saves the current state. If something was changed meanwhile, the answer is ignored. */
  async function save(): Promise<void> {
    clearTimeout(waiting);
    waiting = undefined;
    const change = changes;
    const stored = await desk.aiConfig.save(state.config);
    if (change !== changes) return;
    // The store accepts no provider without models as default, but the page keeps it selected.
    set({ config: syncDefault({ ...stored, default: stored.default ?? state.config.default }) });
  }

  async function saveInBackground(): Promise<void> {
    try {
      await save();
      say('已保存到本地设置');
    } catch (error) {
      clearTimeout(fading);
      set({ saveHint: `保存失败：${errMsg(error)}` });
    }
  }

  function change(config: AiConfig): void {
    changes++;
    set({ config: syncDefault(config) });
  }

  /** Saves a new list at once, and restores the old one if that fails. */
  async function replace(list: AiProvider[], current?: string): Promise<void> {
    const former = state.config;
    const isSame = !current || current === former.default?.providerId;
    const chosen = isSame ? former.default : { providerId: current, modelId: '' };
    change({ ...former, providers: list, default: chosen });
    const mine = changes;
    try {
      await save();
    } catch (error) {
      if (mine === changes) change(former);
      throw error;
    }
  }

  return {
    subscribe: (listener: () => void) => {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    read: () => state,
    say,
    refreshKeys,

    /**
     * Also called when another window has changed the providers. Changes made here meanwhile win.
     */
    async load(): Promise<void> {
      const change = changes;
      try {
        const stored = await desk.aiConfig.get();
        const keySet = await keysOf(stored);
        if (waiting !== undefined || change !== changes) return;
        const config = syncDefault(stored);
        set({ config, keySet, isReady: true, saveHint: '' });
        if (JSON.stringify(config.default) !== JSON.stringify(stored.default))
          await save().catch(() => {});
      } catch (error) {
        // `isReady` stays false, because a provider added now would replace all stored ones.
        set({ saveHint: `读取失败：${errMsg(error)}` });
      }
    },

    /**
     * Chooses the provider and model that answer questions; without a model, the provider's first
     * one.
     */
    choose: (providerId: string, modelId = ''): void => {
      change({ ...state.config, default: { providerId, modelId } });
      clearTimeout(waiting);
      waiting = setTimeout(() => void saveInBackground(), SAVE_DELAY_MS);
    },

    /** Replaces a provider, or adds it at the end. It becomes the one that answers. */
    put(provider: AiProvider): Promise<void> {
      const { providers } = state.config;
      const isKnown = providers.some(({ id }) => id === provider.id);
      return replace(
        isKnown
          ? providers.map((one) => (one.id === provider.id ? provider : one))
          : [...providers, provider],
        provider.id,
      );
    },

    remove: (id: string): Promise<void> =>
      replace(state.config.providers.filter((provider) => provider.id !== id)),

    /** Saves a choice at once that still waits for `SAVE_DELAY_MS`. */
    flush(): void {
      if (waiting !== undefined) void saveInBackground();
    },
  };
}
