/*
 * Lists the stored study conversations beside the chat and lets the user open, delete or start
 * one. Hooks read and delete the rows; this component joins them to the open conversation and
 * reports to the page, which keeps its cases and draft in step.
 */
import type { StudyChatListRow } from '@vondrel/bridge';
import type { Conversation } from '../../study/conversation/conversation';
import type { StoredChat } from '../../study/conversation/openChat';
import { SessionRows } from '../../study/view/SessionRows';
import { useRemoveSession, useSessions } from '../../study/view/useSessions';
import { useStoreValue } from '../../study/view/useStoreValue';

interface SessionRailProps {
  conversation: Conversation;
  /** Gets the conversations whenever they are read. */
  onRead: (sessions: readonly StudyChatListRow[]) => void;
  /** Called right before a stored conversation is shown. */
  onShow: (chat: StoredChat) => void;
  onNew: () => void;
  /** Called after the open conversation was deleted. */
  onEmptied: () => void;
}

/** The number of conversations that are loaded at a time. */
const STEP = 20;
/**
 * Handed over with every deletion; whether the row is the open one is not checked here.
 */
const OPEN_NOTE = '（当前正在查看，删除后本页视图将清空）';

/** The conversations of this page. */
export function SessionRail({ conversation, onRead, onShow, onNew, onEmptied }: SessionRailProps) {
  const sessions = useSessions(STEP, 'study', onRead);
  // Undefined while the conversation has no chat.
  const openId = useStoreValue(conversation, ({ chat }) => chat?.id);
  const remove = useRemoveSession(conversation);
  return (
    <nav className="study-rail compact" aria-label="会话">
      <header>
        <h2>会话</h2>
        <button
          type="button"
          className="btn"
          title="清空当前视图，开始一段新研习会话"
          onClick={onNew}
        >
          ＋ 新会话
        </button>
      </header>
      {sessions.list?.length === 0 && (
        <p className="hint">
          暂无会话
          <br />
          点上方「＋ 新会话」开始研习
        </p>
      )}
      <SessionRows
        sessions={sessions}
        openId={openId}
        onOpen={(session) =>
          void conversation.open(session.id, () => {
            // Runs inside `open`, before the stored chat is shown, so the page can still read the
            // chat that is being left.
            onShow(session);
            return true;
          })
        }
        onDelete={(session) =>
          void remove(session, OPEN_NOTE).then((wasOpen) => {
            // Deleting any other row leaves the cases of the page alone.
            if (wasOpen) onEmptied();
          })
        }
      />
    </nav>
  );
}
