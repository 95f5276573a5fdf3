export interface NotificationItem {
  id: number;
  msgType: number;
  msgTypeDesc: string;
  title: string;
  content: string;
  /** 1 if the user has read it. */
  isRead: number;
  /** What the message is about. */
  refType?: string;
  refId?: string;
  /** JSON; may hold `consultNo`. */
  extrasJson?: string;
  createTime: string;
}

export interface UnreadSummary {
  totalUnread?: number;
  /** By message type. */
  unreadByType?: Record<string, number>;
}

export interface UnreadCount {
  count: number;
}
