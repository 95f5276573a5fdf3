import { service } from '@vondrel/bridge';
import type { TrackEvent } from '@vondrel/bridge';
import type { HandlersOf } from '../lib/handlersOf';
import { logError, ts } from '../log/logger';
import { apiHeaders, apiUrl, cloudFetch } from '../online/cloudFetch';
import { assertSuccess, envelopeOf } from '../online/envelope';
import { readLocal } from '../online/localUser';
import { deviceId } from './deviceId';

const MAX_BUFFER = 50;
const FLUSH_AT = 10;
const FLUSH_MS = 30_000;
/** How many events are kept while they can't be sent. */
const MAX_WAITING = 100;
const LONGEST_NAME = 64;
const TIMEOUT_MS = 10_000;

let queue: TrackEvent[] = [];
let sequence = 0;
let uploading = false;
let timer: NodeJS.Timeout | undefined;

/** Records what the user does. `params` are ids, choices and numbers, never texts by the user. */
export function track(eventName: string, params: TrackEvent['params'] = {}): void {
  if (!eventName || eventName.length > LONGEST_NAME) return;
  const eventId = `${deviceId().slice(0, 12)}_${Date.now().toString(36)}_${++sequence}`;
  queue.push({ eventId, eventName, params, eventTime: ts() });
  if (queue.length >= FLUSH_AT) void flush();
  else flushLater();
}

export const trackHandlers: HandlersOf<'track'> = {
  event: (name, params) => {
    if (typeof name === 'string') track(name, params ?? {});
  },
};

/**
 * Sends the request without waiting for anything first: when the application quits, there is no
 * time.
 */
export async function flush(): Promise<void> {
  if (uploading || queue.length === 0) return;
  uploading = true;
  try {
    const token = readLocal()?.token;
    if (token) await upload(queue.splice(0, MAX_BUFFER), token);
    else queue = queue.slice(-MAX_WAITING);
  } finally {
    uploading = false;
    if (queue.length > 0) flushLater();
  }
}

async function upload(batch: TrackEvent[], token: string): Promise<void> {
  try {
    const reply = await cloudFetch(apiUrl(service.track.upload), {
      method: 'POST',
      headers: apiHeaders(token),
      body: JSON.stringify({ deviceId: deviceId(), events: batch }),
      signal: AbortSignal.timeout(TIMEOUT_MS),
    });
    if (!reply.ok) throw new Error(`http ${reply.status}`);
    assertSuccess(await envelopeOf(reply), '上报失败');
  } catch (error) {
    queue = [...batch, ...queue].slice(0, MAX_WAITING);
    logError('[track] flush', error);
  }
}

function flushLater(): void {
  timer ??= setTimeout(() => {
    timer = undefined;
    void flush();
  }, FLUSH_MS).unref();
}

export function flushOnQuit(): void {
  void flush();
}
