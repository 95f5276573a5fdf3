import {
  type CSSProperties,
  type MouseEvent,
  type Ref,
  useEffect,
  useEffectEvent,
  useRef,
} from 'react';
import { firstClick } from '../../lib/firstClick';
import { StopIcon } from '../../ui/icons';
import { TextArea } from '../../ui/TextArea';
import { useMayAsk } from '../ai/useMayAsk';
import type { Conversation } from '../conversation/conversation';
import { useJustEnded } from './useJustEnded';
import type { Draft } from './useKeptDraft';
import { useStoreValue } from './useStoreValue';
import './composer.css';

interface ComposerProps {
  /** The text field. */
  ref?: Ref<HTMLTextAreaElement>;
  draft: Draft;
  conversation: Conversation;
  placeholder: string;
  /** The field grows with its text up to this many lines. */
  maxLines: number;
  /** Focuses the field when the page opens. */
  autoFocus?: boolean;
  /** Takes the question from the draft, unless it cannot be sent. */
  onSend: (text: string) => void;
}

/** Keeps the focus in the field, so that the user can type the next question at once. */
const keepFocus = (event: MouseEvent) => event.preventDefault();

/** The field for questions, with buttons to send them and to stop a running answer. */
export function Composer(props: ComposerProps) {
  const { ref, draft, conversation, placeholder, maxLines, autoFocus, onSend } = props;
  const text = useStoreValue(draft, (state) => state.text);
  const isBusy = useStoreValue(conversation, ({ busySince }) => busySince !== null);
  const isOpening = useStoreValue(conversation, (state) => state.isOpening);
  const view = useStoreValue(conversation, (state) => state.view);
  /** A question that was sent while another conversation was loading. It is sent in that one. */
  const waiting = useRef('');
  const question = text.trim();
  const mayAsk = useMayAsk();
  const send = () => {
    if (!question || isBusy) return;
    if (isOpening) waiting.current = question;
    else mayAsk(() => onSend(question));
  };
  const sendWaiting = useEffectEvent(() => {
    if (isOpening) return;
    if (question === waiting.current) send();
    waiting.current = '';
  });
  useEffect(() => sendWaiting(), [isOpening]);
  const isForStop = useJustEnded(isBusy, view);
  return (
    <div className="study-composer">
      <TextArea
        ref={ref}
        className="field study-input"
        aria-label="问题"
        style={{ '--max-lines': maxLines } as CSSProperties}
        placeholder={placeholder}
        autoFocus={autoFocus}
        value={text}
        onChange={({ target }) => draft.set({ text: target.value })}
        onKeyDown={(event) => {
          // Enter also confirms a word of the input method.
          if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return;
          event.preventDefault();
          send();
        }}
      />
      {/* The keys make these two separate buttons. Otherwise the button would keep the focus when
          it changes, and the next Enter would stop the answer. */}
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
          onClick={(event) => {
            if (!isForStop(event)) send();
          }}
        >
          发送
        </button>
      )}
    </div>
  );
}
