/*
 * Draws one message as a row with two separate buttons, one to open it and one to delete it. The
 * row decides nothing itself; `Inbox` supplies the state and both actions.
 */
import type { NotificationItem } from '@vondrel/bridge';
import { Ago } from '../../community/Ago';
import { KindIcon } from './kinds';

interface MessageRowProps {
  message: NotificationItem;
  /**
   * Can be true while `message.isRead` is still 0, because the inbox also counts messages just
   * opened.
   */
  isRead: boolean;
  onOpen: () => void;
  onDelete: () => void;
}

export function MessageRow({ message, isRead, onOpen, onDelete }: MessageRowProps) {
  const { msgType, msgTypeDesc, title, content, createTime } = message;
  // `|| undefined` removes the attribute from read rows. React would write false as the text
  // "false", and a selector for the bare attribute would still match.
  return (
    <article className="message-row" data-unread={!isRead || undefined}>
      <button type="button" className="message-open" onClick={onOpen}>
        <span className="message-kind" title={msgTypeDesc}>
          <KindIcon msgType={msgType} />
        </span>
        <span className="message-text">
          <b>{title || msgTypeDesc}</b>
          <span>{content}</span>
        </span>
        <time>
          <Ago time={createTime} />
        </time>
      </button>
      <button type="button" className="link link-danger" title="删除" onClick={onDelete}>
        删除
      </button>
    </article>
  );
}
