import { useEffect, useEffectEvent, useState } from 'react';

/** What `load` answers the first time; undefined until then. It deals with its own failures. */
export function useLoaded<Value>(load: () => Promise<Value>): Value | undefined {
  const [value, setValue] = useState<Value>();
  const start = useEffectEvent(load);
  useEffect(() => {
    let isShown = true;
    void start().then((answer) => {
      if (isShown) setValue(() => answer);
    });
    return () => {
      isShown = false;
    };
  }, []);
  return value;
}
