import { useState } from 'react';
import type { StudyIntent } from '../../app';
import { bookTitle } from '../answer/bookDisclaimer';
import { hasBook, type RefBook } from '../materials/refBooks';

interface HandedText {
  /** Goes along with the questions. */
  docText?: string;
  /** A question as it goes out, with the passage that it is about and where that stands. */
  withPassage?: (question: string) => string;
  /** What the page says of it. */
  note?: string;
}

/**
 * The text that another page has handed over. The online service gets it as it is. A provider of the
 * user's own gets an entry pack once, as a reference book, and of a book the selected passage only.
 */
export function useHandedText(
  handed: StudyIntent | null,
  books: readonly RefBook[],
  isByok: boolean,
): HandedText {
  // A pack that is taken from the list later does not come back as a text.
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
