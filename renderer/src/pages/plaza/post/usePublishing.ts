import { type ConsultDraft, errMsg } from '@vondrel/bridge';
import { useRef, useState } from 'react';

/** Publishes a topic in two steps. What was saved before a failure is not saved, or paid, again. */
export function usePublishing(onPublished: (consultNo: string) => void) {
  const [submitting, setSubmitting] = useState(false);
  const saved = useRef({ text: '', consultNo: '' });

  /** Answers why it was not published. */
  async function publish(draft: ConsultDraft): Promise<string> {
    const text = JSON.stringify(draft);
    setSubmitting(true);
    try {
      if (saved.current.text !== text) {
        const { consultNo } = await desk.community.saveDraft(draft);
        saved.current = { text, consultNo };
      }
      const { consultNo } = await desk.community.publish(saved.current.consultNo);
      onPublished(consultNo);
      return '';
    } catch (failure) {
      setSubmitting(false);
      return errMsg(failure);
    }
  }
  return { submitting, publish };
}
