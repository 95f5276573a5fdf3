import { type Formed, id, number, optional, record, recordOf, text, words } from '../forms';

export type NotificationItem = Formed<typeof notificationItem>;

export const notificationItem = record({
  id,
  msgType: optional(number, 0),
  msgTypeDesc: words,
  title: words,
  content: words,
  /** 1 if the user has read it. */
  isRead: optional(number, 0),
  /** What the message is about. */
  refType: optional(text),
  refId: optional(text),
  /** JSON; may hold `consultNo`. */
  extrasJson: optional(text),
  createTime: words,
});

export type UnreadSummary = Formed<typeof unreadSummary>;

export const unreadSummary = record({
  totalUnread: optional(number),
  /** By message type. */
  unreadByType: optional(recordOf(optional(number, 0))),
});

export interface UnreadCount {
  count: number;
}
