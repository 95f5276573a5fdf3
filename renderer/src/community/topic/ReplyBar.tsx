import type { ConsultDetail, ConsultResponse } from '@vondrel/bridge';
import { type KeyboardEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useApp } from '../../app';
import { TextArea } from '../../ui/TextArea';
import { CONSULT_STATUS, isOpenStatus } from '../model/status';
import { truncate } from '../model/texts';
import { keepReplyDraft, replyDraftOf, sendingOf, sendReply } from './replyDraft';

interface ReplyBarProps {
  detail: ConsultDetail;
  /** The signed-in user, for the draft; empty if nobody is signed in. */
  userId: string;
  /** The answer that the next reply belongs to. */
  replyTo?: ConsultResponse;
  onClearReplyTo: () => void;
  onAskLogin: () => void;
  /** Resolves to true if the answer was sent. */
  onSend: (content: string) => Promise<boolean>;
  /**
   * Called with the answer it belongs to when a reply from the previous visit was sent, which this
   * page has not read yet.
   */
  onSentBefore: (replyTo?: ConsultResponse['responseId']) => void;
}

/** The field for an answer. It holds its own text, so that typing renders nothing else again. */
export function ReplyBar(props: ReplyBarProps) {
  const { detail, userId, replyTo, onClearReplyTo, onAskLogin, onSend, onSentBefore } = props;
  const isSignedIn = useApp((app) => app.user !== null);
  const { consultNo, status } = detail.consultation;
  const [text, setText] = useState(() => replyDraftOf(userId, consultNo)?.text ?? '');
  const [previous] = useState(() => sendingOf(userId, consultNo));
  const [submitting, setSubmitting] = useState(previous !== undefined);
  const field = useRef<HTMLTextAreaElement>(null);
  const repliesTo = replyTo?.responseId;
  useEffect(() => {
    if (repliesTo !== undefined) field.current?.focus();
  }, [repliesTo]);
  useEffect(
    () => keepReplyDraft(userId, consultNo, { text, replyTo: repliesTo }),
    [userId, consultNo, text, repliesTo],
  );

  const [previousTo] = useState(repliesTo);
  const endPrevious = useEffectEvent((isSent: boolean) => {
    if (isSent) {
      setText('');
      onSentBefore(previousTo);
    }
    setSubmitting(false);
  });
  useEffect(() => void previous?.then((isSent) => endPrevious(isSent)), [previous]);

  // The reply may have been sent after the page was opened again, but before this field was there.
  const clearAnswered = useEffectEvent(() => {
    if (repliesTo !== undefined && !replyDraftOf(userId, consultNo)) onClearReplyTo();
  });
  useEffect(() => clearAnswered(), []);

  const isFinished = status === CONSULT_STATUS.COMPLETED;
  const hint = isSignedIn ? reasonAgainst(detail) : '登录后即可参与回复';
  const content = text.trim();

  async function send() {
    if (!isSignedIn) return onAskLogin();
    if (submitting || !content || hint) return;
    setSubmitting(true);
    if (await sendReply(userId, consultNo, () => onSend(content))) setText('');
    setSubmitting(false);
  }
  const onKeyDown = (event: KeyboardEvent) => {
    // While an input method composes a character, Enter only confirms it.
    if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return;
    event.preventDefault();
    void send();
  };

  return (
    <footer className="reply-bar">
      {isFinished && <p className="hint">该话题已完成，不再接受新的回复</p>}
      {replyTo && (
        <p className="reply-to">
          <span>
            回复「{replyTo.nickname || '匿名'}」：{truncate(replyTo.content, 50)}
          </span>
          <button type="button" className="link" onClick={onClearReplyTo}>
            取消引用
          </button>
        </p>
      )}
      <div className="reply-line">
        <TextArea
          ref={field}
          className="field"
          rows={3}
          aria-label="回复"
          placeholder={hint || '写下你的回答…（Enter 发送，Shift+Enter 换行）'}
          // If the topic ends while the user is writing, the text can still be copied.
          disabled={hint !== '' && text === ''}
          readOnly={submitting || hint !== ''}
          value={text}
          onChange={(event) => setText(event.target.value)}
          onKeyDown={onKeyDown}
        />
        <button
          type="button"
          className="btn btn-primary"
          disabled={submitting || (isSignedIn && (!content || Boolean(hint)))}
          onClick={() => void send()}
        >
          {!isSignedIn ? '登录后回复' : submitting ? '发送中…' : '回复'}
        </button>
      </div>
    </footer>
  );
}

/** Why a signed-in user can't answer; empty if they can. */
function reasonAgainst({ consultation, canRespond, canViewResponses }: ConsultDetail): string {
  const { status } = consultation;
  if (status === CONSULT_STATUS.COMPLETED) return '该话题已完成，无法回复';
  if (canRespond) return isOpenStatus(status) ? '' : '该话题暂不可回复';
  return canViewResponses === false
    ? '该话题为私密话题，仅参与者可回复'
    : '需要初级以上研习者才能回复';
}
