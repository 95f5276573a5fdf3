import { event, request } from '../declare';
import type { NotificationItem, UnreadCount, UnreadSummary } from '../records/messages';
import type { PageOf } from '../records/profile';
import { online, paged } from '../service/declare';

export const message = {
  list: online(
    'GET /user/notification/list',
    (msgType?: number | null, page?: number, pageSize?: number) => ({
      msgType,
      ...paged(page, pageSize),
    }),
  ).answers<PageOf<NotificationItem>>(),
  unread: online('GET /user/notification/unread').answers<UnreadSummary>(),
  markRead: online('POST /user/notification/read/{id}', (id: number) => ({
    id,
  })).answers<unknown>(),
  markAllRead: online('POST /user/notification/read-all', () => ({})).answers<unknown>(),
  delete: online('POST /user/notification/delete/{id}', (id: number) => ({
    id,
  })).answers<unknown>(),
  /** Asks for the number of unread messages once a minute, until it is stopped. */
  startPoll: request<[], void>(),
  stopPoll: request<[], void>(),
  /** The number of unread messages has changed. */
  onUnread: event<UnreadCount>(),
};
