/*
 * Declares the user's notifications in two ways. Listing, marking and deleting are `online` calls
 * with a path and a form for the reply; polling is started and stopped by plain requests, and its
 * results arrive through the event `onUnread`.
 */
import { event, request } from '../declare';
import { anything, rows } from '../forms';
import { notificationItem, unreadSummary } from '../records/messages';
import type { NotificationItem, UnreadCount } from '../records/messages';
import { pageOf } from '../records/profile';
import { online, paged } from '../service/declare';

/**
 * The `id` built by `markRead` and `delete` has the name of the placeholder in their paths. In the
 * reply to `unread`, null for a type counts as 0: `{ 1: 2, 2: null }` is read as `{ 1: 2, 2: 0 }`.
 */
export const message = {
  list: online(
    'GET /user/notification/list',
    (msgType?: number | null, page?: number, pageSize?: number) => ({
      msgType,
      ...paged(page, pageSize),
    }),
  ).answers(pageOf(rows(notificationItem))),
  unread: online('GET /user/notification/unread').answers(unreadSummary),
  markRead: online('POST /user/notification/read/{id}', (id: NotificationItem['id']) => ({
    id,
  })).answers(anything),
  markAllRead: online('POST /user/notification/read-all', () => ({})).answers(anything),
  delete: online('POST /user/notification/delete/{id}', (id: NotificationItem['id']) => ({
    id,
  })).answers(anything),
  /** Asks for the number of unread messages once a minute, until it is stopped. */
  startPoll: request<[], void>(),
  stopPoll: request<[], void>(),
  /** The number of unread messages has changed. */
  onUnread: event<UnreadCount>(),
};
