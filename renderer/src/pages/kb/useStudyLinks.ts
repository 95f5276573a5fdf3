import { useActions } from '../../app';
import { asShown } from '../../lib/chinese/display';

/** Ways from the knowledge page to the reader and to the study chat. */
export function useStudyLinks() {
  const { setBookReadFocus, setStudyIntent, setPage } = useActions();
  return {
    /** Without a chapter, the reader continues at the last position. */
    openReader: (assetId: string, name: string, chapter?: number): void => {
      setBookReadFocus({ assetId, name, from: 'kb', ...(chapter !== undefined && { chapter }) });
      setPage('bookread');
    },
    /** Puts the question into the box of the study chat, with the texts beside it. */
    askStudy: (heading: string, texts: readonly (string | null | undefined)[]): void => {
      const docText = texts.filter(Boolean).join('\n');
      setStudyIntent({
        scene: 'study_interpret',
        question: asShown(`请讲解「${heading}」`),
        ...(docText && { docText }),
      });
      setPage('study');
    },
  };
}
