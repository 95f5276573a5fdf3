import { type ConsultDraft, type Desk, errMsg, type LocalUser } from '@vondrel/bridge';
import { useState } from 'react';
import { useSending } from '../../../community/useSending';
import { storeDraft } from '../../../lib/drafts';
import { isUnanswered, needsLogin } from '../../../lib/serviceFailures';
import { useDialogDraft } from '../../../lib/useDialogDraft';

/** The draft that was saved last. */
interface Saved {
  text: string;
  consultNo: string;
  uid: string;
  /** The service has refused to publish it. Without this, it may be out already. */
  isRefused?: true;
}

const NONE: Saved = { text: '', consultNo: '', uid: '' };
const IS_OUT = '话题在改动前已经发布，见「我的咨询」。再按「发布」会另发一个，赏金另付';
const IS_GONE = '没有找到上次保存的草稿，可能已在别处删除。再按「发布」会重新发布';

/** The list in which the user has the topic; undefined if it was deleted on another computer. */
async function placeOf(
  { community }: Desk,
  consultNo: string,
): Promise<'drafts' | 'topics' | undefined> {
  const [drafts, topics] = await Promise.all([community.myDrafts(1, 20), community.myAsked(1, 20)]);
  const isIt = (topic: { consultNo: string }) => topic.consultNo === consultNo;
  if (drafts.list.some(isIt)) return 'drafts';
  if (topics.list.some(isIt)) return 'topics';
  // A reply may lack its list, which then counts as empty. So the topic itself is asked for, too.
  const isThere = await community.detail(consultNo).then(
    () => true,
    (failure: unknown) => {
      if (isUnanswered(failure) || needsLogin(failure)) throw failure;
      return false;
    },
  );
  if (isThere) throw new Error('没有查到话题是否已经发布，请稍后重试');
  return undefined;
}

/**
 * Deletes the draft that was saved before the user changed the topic, because the service may still
 * be publishing it. Resolves to false if it has been published already.
 */
async function takeBack(own: Desk, consultNo: string): Promise<boolean> {
  const place = await placeOf(own, consultNo);
  if (place === 'drafts') await own.community.deleteDraft(consultNo);
  return place !== 'topics';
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
        const own = desk.as(user.uid);
        const draft = await compose(user);
        text = JSON.stringify(draft);
        const isOwn = last.consultNo !== '' && last.uid === user.uid;
        const isSaved = isOwn && last.text === text;
        const isRepeat = isSaved && !last.isRefused;
        if (!isRepeat) {
          if (isOwn && !isSaved && !(await takeBack(own, last.consultNo))) {
            setSaved(NONE);
            throw new Error(IS_OUT);
          }
          const { consultNo } = isSaved ? last : await own.community.saveDraft(draft);
          const next = { text, consultNo, uid: user.uid };
          await storeDraft(savedKey, next);
          last = next;
          setSaved(last);
        }
        try {
          await own.community.publish(last.consultNo);
        } catch (failure) {
          if (isUnanswered(failure)) throw failure;
          // A refused repeat says nothing about the first request.
          const place = isSaved ? await placeOf(own, last.consultNo) : 'drafts';
          if (place !== 'topics') {
            setSaved(place ? { ...last, isRefused: true } : NONE);
            throw place ? failure : new Error(IS_GONE);
          }
        }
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
  /** Whether the last topic may have been published and paid for, although its answer was lost. */
  const mayBeOut = saved.consultNo !== '' && !saved.isRefused;
  return { submitting, publish, mayBeOut };
}
