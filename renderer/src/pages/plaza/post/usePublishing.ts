import { type ConsultDraft, errMsg, type LocalUser } from '@vondrel/bridge';
import { useState } from 'react';
import { useSending } from '../../../community/useSending';
import { storeDraft } from '../../../lib/drafts';
import { isUnanswered } from '../../../lib/serviceFailures';
import { useDialogDraft } from '../../../lib/useDialogDraft';

const NONE = { text: '', consultNo: '', uid: '' };
const IS_OUT = '话题在改动前已经发布，见「我的咨询」。再按「发布」会另发一个，赏金另付';

/**
 * Deletes the draft that was saved before the user changed the topic, because the service may still
 * be publishing it. Resolves to false if it has been published already.
 */
async function takeBack(consultNo: string): Promise<boolean> {
  const [drafts, topics] = await Promise.all([
    desk.community.myDrafts(1, 20),
    desk.community.myAsked(1, 20),
  ]);
  const isIt = (topic: { consultNo: string }) => topic.consultNo === consultNo;
  // It is in neither list if it was deleted on another computer or belongs to another account.
  if (!drafts.list.some(isIt)) return !topics.list.some(isIt);
  await desk.community.deleteDraft(consultNo);
  return true;
}

/**
 * Publishes a topic in two steps: it saves a draft, then publishes that. After a failure, the saved
 * draft is used again, so that the user doesn't pay twice. This also works after a restart, if the
 * topic with this key is still being written.
 */
export function usePublishing(key: string, onPublished: (consultNo: string) => void) {
  const send = useSending();
  const [submitting, setSubmitting] = useState(false);
  const savedKey = `${key} saved`;
  const [saved, setSaved] = useDialogDraft(savedKey, () => NONE);

  /**
   * For `deed`, see `useSending`. Resolves to the reason why it wasn't published; empty on success,
   * or if the user knows the reason.
   */
  async function publish(
    deed: string,
    compose: (user: LocalUser) => Promise<ConsultDraft>,
  ): Promise<string> {
    let text: string | undefined;
    let last = saved;
    setSubmitting(true);
    try {
      const isSent = await send(deed, async (user) => {
        const draft = await compose(user);
        text = JSON.stringify(draft);
        if (last.text !== text || last.uid !== user.uid) {
          if (last.consultNo && !(await takeBack(last.consultNo))) {
            setSaved(NONE);
            throw new Error(IS_OUT);
          }
          const { consultNo } = await desk.community.saveDraft(draft);
          const next = { text, consultNo, uid: user.uid };
          await storeDraft(savedKey, next);
          last = next;
          setSaved(last);
        }
        await desk.community.publish(last.consultNo);
        onPublished(last.consultNo);
      });
      if (!isSent) setSubmitting(false);
      return '';
    } catch (failure) {
      setSubmitting(false);
      const reason = errMsg(failure);
      const isOpen = last.text === text && isUnanswered(failure);
      return isOpen ? `${reason}。话题也可能已经发布，再按「发布」不会重复` : reason;
    }
  }
  return { submitting, publish };
}
