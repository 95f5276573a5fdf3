import type { StudyChatListRow } from '@vondrel/bridge';
import { CloseIcon } from '../../ui/icons';
import './sessions.css';

interface SessionRowsProps {
  sessions: readonly StudyChatListRow[];
  openId: number | undefined;
  onOpen: (chatId: number) => void;
  onDelete: (session: StudyChatListRow) => void;
}

/** Stored conversations, to go on with one or to delete it. */
export function SessionRows({ sessions, openId, onOpen, onDelete }: SessionRowsProps) {
  return (
    <ul className="study-sessions">
      {sessions.map((session) => {
        const { id, msgCount } = session;
        const title = session.title || '研习会话';
        return (
          <li key={id} aria-current={id === openId || undefined}>
            <button type="button" title={title} onClick={() => onOpen(id)}>
              <span>{title}</span>
              <small>{msgCount} 条</small>
            </button>
            <button
              type="button"
              className="btn-icon"
              title="删除该会话"
              aria-label={`删除会话：${title}`}
              onClick={() => onDelete(session)}
            >
              <CloseIcon />
            </button>
          </li>
        );
      })}
    </ul>
  );
}
