import { useRef, useState } from 'react';

export interface Read<Value> {
  /** `failed` means that the value at the service is unknown. */
  state: 'unread' | 'ready' | 'failed';
  value?: Value;
}

/** A value read from the service. The old value stays until the next answer has come. */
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
