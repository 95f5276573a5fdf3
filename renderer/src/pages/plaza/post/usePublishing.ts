import { type ConsultDraft, errMsg } from '@vondrel/bridge';
import { useState } from 'react';
import { useActions } from '../../../app';
import { storeDraft } from '../../../lib/drafts';
import { isUnanswered, needsLogin } from '../../../lib/serviceFailures';
import { useDialogDraft } from '../../../lib/useDialogDraft';

const NONE = { text: '', consultNo: '' };
const IS_OUT = '话题在改动前已经发布，见「我的咨询」。再按「发布」会另发一个，赏金另付';

/**
 * Deletes the draft that was saved before the user changed the topic, because the service may still
 * be publishing it. Resolves to false if it is no longer a draft, so it has been published.
 */
async function takeBack(consultNo: string): Promise<boolean> {
  const { list } = await desk.community.myDrafts(1, 20);
  if (!list.some((draft) => draft.consultNo === consultNo)) return false;
  await desk.community.deleteDraft(consultNo);
  return true;
}

/**
 * Publishes a topic in two steps: it saves a draft, then publishes that. After a failure, the saved
 * draft is used again, so that the user doesn't pay twice. This also works after a restart, if the
 * topic with this key is still being written.
 */
export function usePublishing(key: string, onPublished: (consultNo: string) => void) {
  const { setShowLogin } = useActions();
  const [submitting, setSubmitting] = useState(false);
  const savedKey = `${key} saved`;
  const [saved, setSaved] = useDialogDraft(savedKey, () => NONE);

  /** Resolves to the reason why it wasn't published; empty on success. */
  async function publish(compose: () => Promise<ConsultDraft>): Promise<string> {
    let text: string | undefined;
    let last = saved;
    setSubmitting(true);
    try {
      const draft = await compose();
      text = JSON.stringify(draft);
      if (last.text !== text) {
        if (last.consultNo && !(await takeBack(last.consultNo))) {
          setSaved(NONE);
          throw new Error(IS_OUT);
        }
        const { consultNo } = await desk.community.saveDraft(draft);
        const next = { text, consultNo };
        await storeDraft(savedKey, next);
        last = next;
        setSaved(last);
      }
      const { consultNo } = await desk.community.publish(last.consultNo);
      onPublished(consultNo);
      return '';
    } catch (failure) {
      setSubmitting(false);
      if (needsLogin(failure)) setShowLogin(true);
      const reason = errMsg(failure);
      const isOpen = last.text === text && isUnanswered(failure);
      return isOpen ? `${reason}。话题也可能已经发布，再按「发布」不会重复` : reason;
    }
  }
  return { submitting, publish };
}
