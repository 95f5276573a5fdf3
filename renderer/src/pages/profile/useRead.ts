import { useRef, useState } from 'react';

export interface Read<Value> {
  /** `failed`: what stands in the service is not known. */
  state: 'unread' | 'ready' | 'failed';
  value?: Value;
}

/** One answer of the service; the former one stays until the next has come. */
export function useRead<Value>(load: () => Promise<Value>) {
  const [read, setRead] = useState<Read<Value>>({ state: 'unread' });
  const latest = useRef(0);

  async function reload(): Promise<void> {
    const run = ++latest.current;
    const next: Read<Value> = await load().then(
      (value) => ({ state: 'ready', value }),
      () => ({ state: 'failed' }),
    );
    if (run === latest.current) setRead(next);
  }

  return { ...read, reload, forget: () => setRead({ state: 'unread' }) };
}
