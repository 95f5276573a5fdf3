import { bookTitle } from '@vondrel/bridge';
import { useState } from 'react';
import type { StudyIntent } from '../../app';
import { hasBook, type RefBook } from '../materials/refBooks';

interface HandedText {
  /** Text that is sent with the questions. */
  docText?: string;
  /** Adds the selected passage and its source to a question. */
  withPassage?: (question: string) => string;
  /** Tells the user which text is sent. */
  note?: string;
}

/**
 * Handles text that another page has passed. The online service gets it unchanged. The user's own
 * provider gets an entry pack once, as a reference book. Of a whole book it gets only the selected
 * passage.
 */
export function useHandedText(
  handed: StudyIntent | null,
  books: readonly RefBook[],
  isByok: boolean,
): HandedText {
  // Decided once: if the user removes the pack from the books later, its text is not sent instead.
  const [isCited] = useState(() => hasBook(books, handed?.bookId ?? ''));
  const { question: passage = '', bookName, bookChapter, docText } = handed ?? {};
  if (isByok && bookChapter) {
    const place = `${bookName ? `${bookTitle(bookName)} ` : ''}${bookChapter}`;
    return {
      withPassage: (question) => {
        const quoted = question.includes(passage) ? '' : `${passage}\n\n`;
        return `（文字选自${place}）\n${quoted}${question}`;
      },
      note: `已附选段（${passage.length} 字）与出处：${place}`,
    };
  }
  if (!docText || (isByok && isCited)) return {};
  return { docText, note: `已附知识原文（${docText.length} 字）` };
}
