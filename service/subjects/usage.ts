/*
 * Stores the usage events that a logged-in user's device uploads in batches, one row per event,
 * with the parameters as JSON text.
 */
import { service } from '@vondrel/bridge';
import { answer } from '../subject';
import type { Subject } from '../subject';

export const usage: Subject = {
  tables: `
    create table if not exists usage_event (
      eventId text primary key,
      accountId integer not null,
      deviceId text not null,
      eventName text not null,
      params text not null,
      eventTime text not null
    );`,

  answers: [
    answer(service.track.upload, ({ db, input, user }) => {
      // The client repeats an upload if the answer to it was lost.
      const add = db.prepare('insert or ignore into usage_event values (?, ?, ?, ?, ?, ?)');
      // `eventId` is the primary key, so after an upload of a and b, one of a, b and c adds only
      // c.
      for (const { eventId, eventName, params, eventTime } of input.events) {
        const text = JSON.stringify(params);
        add.run(eventId, user.id, input.deviceId, eventName, text, eventTime);
      }
    }),
  ],
};
