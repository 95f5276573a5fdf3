import { useEffect, useState } from 'react';

/** A text that goes by itself after so many milliseconds; a new one takes its place. */
export function useFlash(ms: number): [text: string, flash: (text: string) => void] {
  const [shown, setShown] = useState({ text: '' });
  useEffect(() => {
    if (!shown.text) return;
    const timer = setTimeout(() => setShown({ text: '' }), ms);
    return () => clearTimeout(timer);
  }, [shown, ms]);
  return [shown.text, (text) => setShown({ text })];
}
