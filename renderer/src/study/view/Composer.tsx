import { type CSSProperties, type MouseEvent, useEffect, useEffectEvent, useRef } from 'react';
import { firstClick } from '../../lib/firstClick';
import { goToEnd } from '../../lib/goToEnd';
import { StopIcon } from '../../ui/icons';
import type { Conversation } from '../conversation/conversation';
import type { Draft } from './useKeptDraft';
import { useStoreValue } from './useStoreValue';
import './composer.css';

interface ComposerProps {
  draft: Draft;
  conversation: Conversation;
  placeholder: string;
  /** It grows so far with its text. */
  maxLines: number;
  /** Whoever opens the page wants to type. */
  autoFocus?: boolean;
  /** False when the question cannot go out: then it stays. */
  onSend: (text: string) => boolean;
}

/** After a press the next question can be typed at once. */
const keepFocus = (event: MouseEvent) => event.preventDefault();

/** Where questions are typed, and the running answer is stopped. */
export function Composer(props: ComposerProps) {
  const { draft, conversation, placeholder, maxLines, autoFocus, onSend } = props;
  const text = useStoreValue(draft, (state) => state.text);
  const isBusy = useStoreValue(conversation, ({ busySince }) => busySince !== null);
  const isOpening = useStoreValue(conversation, (state) => state.isOpening);
  /** Sent while another conversation is being opened: it belongs there. */
  const waiting = useRef('');
  const question = text.trim();
  const send = () => {
    if (!question || isBusy) return;
    if (isOpening) waiting.current = question;
    else if (onSend(question)) draft.set({ text: '' });
  };
  const sendWaiting = useEffectEvent(() => {
    if (isOpening) return;
    if (question === waiting.current) send();
    waiting.current = '';
  });
  useEffect(() => sendWaiting(), [isOpening]);
  return (
    <div className="study-composer">
      <textarea
        ref={goToEnd}
        className="field study-input"
        aria-label="问题"
        style={{ '--max-lines': maxLines } as CSSProperties}
        placeholder={placeholder}
        autoFocus={autoFocus}
        value={text}
        onChange={({ target }) => draft.set({ text: target.value })}
        onKeyDown={(event) => {
          // Enter also ends a composition of the input method.
          if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return;
          event.preventDefault();
          send();
        }}
      />
      {/* Two buttons: one that took the other's place with its focus would stop at the next Enter. */}
      {isBusy ? (
        <button
          key="stop"
          type="button"
          className="btn"
          onMouseDown={keepFocus}
          onClick={(event) => firstClick(event, conversation.stop)}
        >
          <StopIcon /> 停止
        </button>
      ) : (
        <button
          key="send"
          type="button"
          className="btn btn-primary"
          disabled={!question}
          onMouseDown={keepFocus}
          onClick={send}
        >
          发送
        </button>
      )}
    </div>
  );
}
