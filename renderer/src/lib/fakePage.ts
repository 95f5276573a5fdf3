import { vi } from 'vitest';
import { setKept } from './kept';

type Call = (...args: never[]) => unknown;

/** The environment that the app state needs in tests: storage, a document root and `desk`. */
export function fakePage(operations: Readonly<Record<string, Call>> = {}) {
  const stored = new Map<string, string>();
  const variables = new Map<string, string>();
  const dataset: Record<string, string> = {};
  const sent: unknown[][] = [];
  setKept({});
  vi.stubGlobal('localStorage', {
    get length() {
      return stored.size;
    },
    key: (at: number) => [...stored.keys()][at] ?? null,
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => void stored.set(key, text),
    removeItem: (key: string) => void stored.delete(key),
  });
  vi.stubGlobal('document', {
    documentElement: {
      dataset,
      style: {
        setProperty: (name: string, value: string) => void variables.set(name, value),
        removeProperty: (name: string) => void variables.delete(name),
      },
    },
  });
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal(
    'desk',
    groups((name) => (...args: never[]) => {
      sent.push([name, ...args]);
      return (operations[name] ?? DEFAULTS[name] ?? (() => Promise.resolve()))(...args);
    }),
  );
  return { stored, variables, dataset, sent };
}

const DEFAULTS: Readonly<Record<string, Call>> = {
  'db.getAllSettings': () => Promise.resolve({}),
  'db.getMiaoWangTable': () => Promise.resolve([{ starCode: 'S_ZI_WEI' }]),
  'window.onSettingChanged': () => () => {},
  'db.onChanged': () => () => {},
  'auth.onUser': () => () => {},
  'kept.keep': () => Promise.resolve({ ok: true }),
};

function groups(call: (name: string) => Call) {
  const proxy = <Value>(get: (key: string) => Value) =>
    new Proxy({}, { get: (_target, key) => get(String(key)) });
  const desk: object = proxy((group) =>
    group === 'as' ? () => desk : proxy((method) => call(`${group}.${method}`)),
  );
  return desk;
}
