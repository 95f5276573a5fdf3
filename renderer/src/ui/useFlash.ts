import { useEffect, useState } from 'react';

/** A text that disappears after `ms` milliseconds. A new text replaces it. */
export function useFlash(ms: number): [text: string, flash: (text: string) => void] {
  const [shown, setShown] = useState({ text: '' });
  useEffect(() => {
    if (!shown.text) return;
    const timer = setTimeout(() => setShown({ text: '' }), ms);
    return () => clearTimeout(timer);
  }, [shown, ms]);
  return [shown.text, (text) => setShown({ text })];
}
