/*
 * Declares the request that sends a batch of named events under one device id, with free
 * parameters for each event.
 */
import { anything } from '../forms';
import { serviceCall } from './declare';

export interface TrackEvent {
  eventId: string;
  eventName: string;
  params: Record<string, unknown>;
  /** Local time, YYYY-MM-DD HH:mm:ss. */
  eventTime: string;
}

export const track = {
  upload: serviceCall<{ deviceId: string; events: TrackEvent[] }>(
    'POST /user/track/events',
  ).answers(anything),
};
