/*
 * Takes the asker's recognition of a response together with scores, tags and a comment, and stores
 * them in up to two calls. The recognition goes first, but only if it differs from what the
 * service is known to have, and the review follows. If the answer to the first call is lost, a map
 * outside the component remembers it, so a dialog opened later for the same response knows that
 * the stored recognition is in doubt. A failure in either call keeps the dialog open for another
 * try.
 */
import {
  type ConsultResponse,
  errMsg,
  type Recognition,
  type ReviewRequest,
} from '@vondrel/bridge';
import { useState } from 'react';
import { isUnanswered } from '../../lib/serviceFailures';
import { useDialogDraft } from '../../lib/useDialogDraft';
import { Avatar } from '../../ui/Avatar';
import { Chip } from '../../ui/Chip';
import { DialogButtons } from '../../ui/DialogButtons';
import { useDialog } from '../../ui/DialogProvider';
import { Entries } from '../../ui/Entries';
import { Modal } from '../../ui/Modal';
import { TextArea } from '../../ui/TextArea';
import { type Dimension, DIMS, RECOGNITION_OPTIONS, TAGS } from '../model/options';
import { useSending } from '../useSending';
import './dialogs.css';

interface ReviewDialogProps {
  consultNo: string;
  responseId: ConsultResponse['responseId'];
  /**
   * Without it the line about the responder is left out. A missing nickname gets a placeholder,
   * which may be translated, while real names are marked as not to be.
   */
  responder?: Pick<ConsultResponse, 'avatarUrl' | 'nickname' | 'levelName'>;
  /** The recognition stored so far. If the asker changes it, it is stored before the review. */
  recognition?: Recognition;
  onClose: () => void;
  /**
   * Called just before onClose once both calls have succeeded.
   */
  onDone: () => void;
  /** The service may have stored the review all the same. */
  onFailed: () => void;
}

/** Judgements whose answer was lost. The service may carry them out after the dialog has closed. */
const lost = new Map<ReviewDialogProps['responseId'], Recognition>();

/** The asker's review of a response. */
export function ReviewDialog(props: ReviewDialogProps) {
  const { consultNo, responseId, responder, recognition, onClose, onDone, onFailed } = props;
  const { confirm } = useDialog();
  const send = useSending();
  // The user's current choice, starting from the stored one. While it is undefined the submit
  // button is disabled.
  const [rec, setRec] = useState(recognition);
  /** Undefined also while it isn't known what the service has. */
  const [recorded, setRecorded] = useState(() =>
    (lost.get(responseId) ?? recognition) === recognition ? recognition : undefined,
  );
  // A criterion without a score has no key here, which is how submit and the star rows tell that
  // it is still open.
  const [scores, setScores] = useState<Partial<Record<Dimension, number>>>({});
  const [tags, setTags] = useState<readonly string[]>([]);
  // Only the comment goes into the draft, under a name that holds the response. Scores and tags
  // are plain state and end with the dialog.
  const [{ comment }, setTyped] = useDialogDraft(`review ${responseId}`, () => ({ comment: '' }));
  const [submitting, setSubmitting] = useState(false);
  const [error, setError] = useState('');

  /**
   * Escape, the close button or a click outside may be a slip, so this asks before input is lost.
   */
  async function leave() {
    // While a request is under way the dialog can't be left, since its result still has to be
    // shown here.
    if (submitting) return;
    const isTouched = Object.keys(scores).length > 0 || tags.length > 0 || comment.trim() !== '';
    // If nothing was entered, the first half already decides and no question appears. Otherwise
    // the dialog closes only when the user confirms.
    if (!isTouched || (await confirm('放弃尚未提交的评价？', '评价回应'))) onClose();
  }

  async function submit() {
    if (!rec) return setError('请选择回应认可度');
    // The stars give 1 to 5, so a falsy score can only be a missing one. With three of the four
    // criteria scored, submit stops here.
    if (!DIMS.every(({ key }) => scores[key])) return setError('请完成全部分项打分');
    setError('');
    setSubmitting(true);
    // The criteria's keys serve directly as field names of the request. Tags become one
    // comma-separated text, and empty tags or a blank comment are left out. The cast is needed
    // because scores is typed as partial, although the check above has made it complete.
    const request = {
      consultNo,
      responseId,
      ...scores,
      ...(tags.length > 0 && { tags: tags.join(',') }),
      ...(comment.trim() && { comment: comment.trim() }),
    } as ReviewRequest;
    try {
      const isSent = await send('提交评价', async ({ uid }) => {
        const { community } = desk.as(uid);
        // If PARTIAL was stored and the user picks APPROVED, complete runs first and recorded
        // becomes APPROVED. Should the review then fail, the next try finds both equal and sends
        // only the review.
        if (rec !== recorded) {
          await community
            .complete({ consultNo, responseId, recognition: rec })
            .catch((failure: unknown) => {
              // The service may have either, so the next try sends it again.
              if (isUnanswered(failure)) {
                // Lets a later dialog notice the doubt. If PARTIAL was lost and the dialog is
                // opened again with APPROVED as the stored value, the two differ, so recorded
                // starts undefined and even an unchanged APPROVED is sent again.
                lost.set(responseId, rec);
                // A chosen recognition never equals undefined, so the comparison above fails on
                // the next try and the call is repeated.
                setRecorded(undefined);
              } else lost.delete(responseId);
              // Passing the failure on keeps the review from being sent after a recognition that
              // may not be stored, and takes it to the outer catch.
              throw failure;
            });
          // The service has answered, so an earlier doubt about this response is settled.
          lost.delete(responseId);
          setRecorded(rec);
        }
        await community.review(request);
      });
      // Nothing was thrown, but the review wasn't sent either, so the dialog stays open with its
      // entries and without an error.
      if (!isSent) return setSubmitting(false);
      onDone();
      onClose();
    } catch (failure) {
      setError(errMsg(failure));
      setSubmitting(false);
      // Also runs when only the first call failed, so the review may not have been attempted at
      // all.
      onFailed();
    }
  }

  return (
    <Modal
      title="评价回应"
      width={520}
      keepsEntries
      onClose={() => void leave()}
      footer={
        <>
          <p className="dialog-alert" role="alert">
            {error}
          </p>
          <DialogButtons
            ok={submitting ? '提交中…' : '提交评价'}
            onOk={submit}
            okDisabled={submitting || !rec}
            onCancel={onClose}
            cancelDisabled={submitting}
          />
        </>
      }
    >
      <Entries isSending={submitting}>
        <div className="review">
          {responder && (
            <p className="review-whom">
              <Avatar name={responder.nickname || '研'} url={responder.avatarUrl} />
              <b translate={responder.nickname ? 'no' : undefined}>
                {responder.nickname || '研习者'}
              </b>
              {responder.levelName && (
                <span className="badge badge-brand">{responder.levelName}</span>
              )}
            </p>
          )}
          <h3>回应人认可度</h3>
          <div className="review-levels">
            {RECOGNITION_OPTIONS.map(({ value, label, description, icon }) => (
              <button
                key={value}
                type="button"
                aria-pressed={value === rec}
                onClick={() => setRec(value)}
              >
                <b>
                  <span aria-hidden="true">{icon}</span> {label}
                </b>
                <small>{description}</small>
              </button>
            ))}
          </div>
          <p className="hint">认可和部分认可的回应者可获得奖金分红</p>
          <h3>分项打分</h3>
          <ul className="review-scores">
            {DIMS.map(({ key, label, hint }) => {
              // An open criterion counts as 0, which lights no star. A score of 3 lights the first
              // three, and the others get undefined, which leaves the attribute off, whereas false
              // would be written out as text.
              const score = scores[key] ?? 0;
              return (
                <li key={key}>
                  <span title={hint}>{label}</span>
                  <span className="stars">
                    {[1, 2, 3, 4, 5].map((star) => (
                      <button
                        key={star}
                        type="button"
                        title={hint}
                        aria-label={`${label} ${star} 分`}
                        data-lit={star <= score || undefined}
                        onClick={() => {
                          // The copy keeps the other criteria, and a second click on the same row
                          // replaces its score.
                          setScores({ ...scores, [key]: star });
                          setError('');
                        }}
                      >
                        ★
                      </button>
                    ))}
                  </span>
                  <span>{score ? `${score} 分` : '未打分'}</span>
                </li>
              );
            })}
          </ul>
          <h3>评价标签</h3>
          <p className="review-tags">
            {TAGS.map((tag) => (
              <Chip
                key={tag}
                label={tag}
                isActive={tags.includes(tag)}
                onPick={() =>
                  setTags(tags.includes(tag) ? tags.filter((one) => one !== tag) : [...tags, tag])
                }
              />
            ))}
          </p>
          <h3>文字评价（可选）</h3>
          <TextArea
            className="field"
            rows={3}
            maxLength={500}
            aria-label="文字评价（可选）"
            placeholder="分享您的感受…"
            value={comment}
            onChange={(event) => setTyped({ comment: event.target.value })}
          />
        </div>
      </Entries>
    </Modal>
  );
}
