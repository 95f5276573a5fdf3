import { useEffect, useState } from 'react';
import { draftOf, keepDraft, onDraftTyped } from '../../lib/drafts';
import type { Reading } from '../../study/report/reading';
import type { Report } from '../../study/report/report';

export interface TabQuestion {
  text: string;
  type: (text: string) => void;
  /**
   * Call this when the question was sent. It stays a draft until it is answered, in case the
   * application ends before. The text stays visible.
   */
  ask: (report: Report<Reading>) => void;
}

/** Keeps an unsent question with its chart while the user looks at another one. */
export function useTabQuestion(key: string): TabQuestion {
  const [typed, setTyped] = useState({ key: '', text: '' });
  if (typed.key !== key) setTyped({ key, text: (draftOf(key) as string | undefined) ?? '' });
  useEffect(
    () => onDraftTyped(key, (text) => setTyped({ key, text: (text as string | undefined) ?? '' })),
    [key],
  );
  return {
    text: typed.text,
    type(text) {
      setTyped({ key, text });
      keepDraft(key, text);
    },
    ask(report) {
      const { asked } = report.get();
      const stop = report.subscribe(() => {
        const now = report.get();
        if (now.isBusy) return;
        stop();
        if (now.asked === asked && draftOf(key) === typed.text) keepDraft(key, null);
      });
    },
  };
}
