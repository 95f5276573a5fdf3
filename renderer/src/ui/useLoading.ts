import { type ArchiveSubject, errMsg } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { reportError } from '../lib/reportError';
import { useRereading } from '../lib/useRereading';

export interface LoadingOptions {
  /** Loads again when one of these subjects has changed in the archive. */
  subjects?: readonly ArchiveSubject[];
  /**
   * Keeps the old value after the inputs have changed, until there is an answer, so that a filter
   * doesn't make the page flicker. With `afterFailure` it also stays if the new one can't be loaded:
   * only where it isn't wrong then, or where the user may have typed something in it.
   */
  keepsOld?: boolean | 'afterFailure';
  /** Called with the failure if its message isn't enough, as when a login is needed. */
  onFailure?: (failure: unknown) => void;
}

interface Loaded<Value> {
  /** Undefined until it is loaded. It stays while it is loaded again, and if that fails. */
  value: Value | undefined;
  /** The value still belongs to earlier inputs. */
  isStale: boolean;
  /** True until the first answer for these inputs, and after `reload` until the next one. */
  isLoading: boolean;
  /** A message for the user if the last try has failed, else empty. */
  error: string;
}

export interface Loading<Value> extends Loaded<Value> {
  /** The old value stays until the new one has come. */
  reload: () => Promise<void>;
  /** Repeats what has failed: `load` or the last `extend`. */
  retry: () => Promise<void>;
  /** Like `reload`, but the old value is gone at once, because it is known to be wrong. */
  restart: () => Promise<void>;
  /**
   * Optimistic update of archive rows. Drops a running `load`; the change event of the archive
   * starts a new one.
   */
  change: (edit: (now: Value) => Value) => void;
  /** Replaces the value by the result of `next`, as for the next page of a list. */
  extend: (next: () => Promise<Value>) => Promise<void>;
  /** Opens the login dialog. Only there if the last try has failed for want of a login. */
  onLogin?: () => void;
}

/**
 * Loads a value for a page, and again when one of the `inputs` changes. These are everything that
 * `load` uses, and the linter checks them as for an effect. An answer to earlier inputs is dropped.
 * `load` resolves to undefined as long as there is nothing to load. `WhenLoaded` shows the value, or
 * why there is none.
 */
export function useLoading<Value>(
  load: () => Promise<Value | undefined>,
  inputs: readonly unknown[],
  { subjects = [], keepsOld = false, onFailure }: LoadingOptions = {},
): Loading<Value> {
  const [stored, setStored] = useState({ inputs, loaded: nothing<Value>() });
  const isSame = inputs.every((input, place) => isSameInput(input, stored.inputs[place]));
  const state = isSame
    ? stored
    : { inputs, loaded: nothing(keepsOld ? stored.loaded.value : undefined) };
  if (!isSame) setStored(state);

  // An action may call `reload` only after the inputs have changed, so it always loads for the
  // current ones.
  const asked = useRef({ load, inputs: state.inputs });
  useLayoutEffect(() => {
    asked.current = { load, inputs: state.inputs };
  });
  const latest = useRef<symbol>(undefined);
  const tried = useRef(load);
  const setLoaded = (next: (now: Loaded<Value>) => Loaded<Value>) =>
    setStored((now) => ({ ...now, loaded: next(now.loaded) }));
  const run = (read: typeof load): Promise<void> => {
    const mine = Symbol('run');
    latest.current = mine;
    tried.current = read;
    const { inputs: own } = asked.current;
    const isWanted = () => mine === latest.current && own === asked.current.inputs;
    return read().then(
      (value) => {
        if (isWanted()) setLoaded(() => ({ value, isStale: false, isLoading: false, error: '' }));
      },
      (failure: unknown) => {
        if (!isWanted()) return;
        const error = textOf(failure);
        setLoaded((now) => ({
          ...(now.isStale && keepsOld !== 'afterFailure' ? nothing() : now),
          isLoading: false,
          error,
        }));
        onFailure?.(failure);
      },
    );
  };
  const runAsked = (read: typeof load) => {
    setLoaded((now) => ({ ...now, isLoading: true, error: '' }));
    return run(read);
  };

  const start = useEffectEvent(() => void run(load));
  useEffect(() => {
    start();
    return () => {
      latest.current = undefined;
    };
  }, [state.inputs]);
  useRereading(subjects, () => run(load));

  return {
    ...state.loaded,
    reload: () => runAsked(asked.current.load),
    restart: () => {
      setLoaded(() => nothing());
      return run(asked.current.load);
    },
    retry: () => runAsked(tried.current),
    extend: runAsked,
    change: (edit) => {
      if (state.loaded.value === undefined) return;
      // A running `load` may return the state before this change.
      latest.current = undefined;
      setLoaded((now) => ({ ...now, value: now.value && edit(now.value), isLoading: false }));
    },
  };
}

/** Lists that a page builds anew each time it renders are the same if they hold the same. */
const isSameInput = (one: unknown, other: unknown): boolean =>
  Object.is(one, other) ||
  (Array.isArray(one) &&
    Array.isArray(other) &&
    one.length === other.length &&
    one.every((part, place) => Object.is(part, other[place])));

const nothing = <Value>(value?: Value): Loaded<Value> => ({
  value,
  isStale: value !== undefined,
  isLoading: true,
  error: '',
});

/** An answer in an unexpected form ends in a `TypeError`, whose text says nothing to the user. */
function textOf(failure: unknown): string {
  if (!(failure instanceof TypeError)) return errMsg(failure);
  reportError('数据读取失败', failure);
  return '加载失败，请稍后重试';
}
