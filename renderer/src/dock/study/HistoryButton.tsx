/*
 * Shows the title of the open conversation as a button, with a list of stored conversations below
 * it. Opening or deleting one goes through the conversation object, and the panel is told through
 * `onShow` and `onEmptied`, so that it can adjust its case and draft. The title comes from the
 * conversation's store and follows it without further calls.
 */
import { useState } from 'react';
import { firstClick } from '../../lib/firstClick';
import type { Conversation } from '../../study/conversation/conversation';
import type { StoredChat } from '../../study/conversation/openChat';
import { SessionRows } from '../../study/view/SessionRows';
import { useRemoveSession, useSessions } from '../../study/view/useSessions';
import { useStoreValue } from '../../study/view/useStoreValue';
import { ChevronDown } from '../../ui/icons';
import { useEscape } from '../../ui/useEscape';

interface HistoryButtonProps {
  conversation: Conversation;
  /** Called right before a stored conversation is shown. */
  onShow: (chat: StoredChat) => void;
  /** Called after the open conversation was deleted. */
  onEmptied: () => void;
}

/** Number of conversations that are loaded at a time. */
const STEP = 50;

/**
 * A stored chat with an empty title is named by its id, so chat 12 becomes 研习会话 12. Without a
 * stored chat it is a new conversation.
 */
export function useChatTitle(conversation: Conversation): string {
  const chat = useStoreValue(conversation, (state) => state.chat);
  return chat ? chat.title || `研习会话 ${chat.id}` : '新会话';
}

/** Shows the title of the conversation and opens the list of all others. */
export function HistoryButton({ conversation, ...on }: HistoryButtonProps) {
  const [isOpen, setOpen] = useState(false);
  const title = useChatTitle(conversation);
  const close = () => setOpen(false);
  return (
    <div className="study-history">
      <button
        type="button"
        title="选择历史会话"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <b>{title}</b> <ChevronDown />
      </button>
      {isOpen && (
        <>
          <div className="study-history-mask" onClick={(event) => firstClick(event, close)} />
          <History conversation={conversation} {...on} onClose={close} />
        </>
      )}
    </div>
  );
}

/**
 * Rendered only while the list is open, so the sessions are requested and Escape is handled only
 * during that time.
 */
function History({
  conversation,
  onShow,
  onEmptied,
  onClose,
}: HistoryButtonProps & { onClose: () => void }) {
  const sessions = useSessions(STEP);
  const openId = useStoreValue(conversation, ({ chat }) => chat?.id);
  const remove = useRemoveSession(conversation);
  useEscape(onClose);
  return (
    <section className="pop study-history-list" aria-label="历史会话">
      <header>
        <h3>历史会话</h3>
        <button type="button" className="link" onClick={onClose}>
          关闭
        </button>
      </header>
      {sessions.list?.length === 0 && (
        <p className="hint">
          暂无历史会话
          <br />
          右上「＋」可新建会话
        </p>
      )}
      <SessionRows
        sessions={sessions}
        openId={openId}
        onOpen={(session) => {
          // The list closes at once and doesn't wait until the conversation is loaded.
          onClose();
          void conversation.open(session.id, () => {
            // Called inside the callback and not after the click, so the panel turns to the chat
            // only when `open` gets that far.
            onShow(session);
            return true;
          });
        }}
        onDelete={(session) =>
          void remove(session).then((wasOpen) => {
            // Deleting another conversation must not take the case away from the open one.
            if (wasOpen) onEmptied();
          })
        }
      />
    </section>
  );
}
