/** Ends what was started; may be called more than once. */
export type Unsubscribe = () => void;

/** The page asks and waits for the answer. `Sent` is what travels where it differs from `Args`. */
export interface RequestOperation<Args extends unknown[], Answer, Sent extends unknown[] = Args> {
  kind: 'request';
  shape?: (...args: Args) => Sent;
  /** Never set: carries the type of the answer. */
  answer?: [Answer];
}

/** The page tells something; nothing comes back, not even a failure. */
export interface MessageOperation<Args extends unknown[], Sent extends unknown[] = Args> {
  kind: 'message';
  shape?: (...args: Args) => Sent;
}

/** The main process reports what has happened. */
export interface EventOperation<Payload> {
  kind: 'event';
  /** Never set: carries the type of the payload. */
  payload?: [Payload];
}

export function request<Args extends unknown[], Answer, Sent extends unknown[] = Args>(
  shape?: (...args: Args) => Sent,
): RequestOperation<Args, Answer, Sent> {
  return { kind: 'request', shape };
}

export function message<Args extends unknown[], Sent extends unknown[] = Args>(
  shape?: (...args: Args) => Sent,
): MessageOperation<Args, Sent> {
  return { kind: 'message', shape };
}

export function event<Payload>(): EventOperation<Payload> {
  return { kind: 'event' };
}

/** Worked out in the page itself. */
export interface PageOperation<Args extends unknown[], Answer> {
  kind: 'inPage';
  run: (...args: Args) => Answer;
}

export function inPage<Args extends unknown[], Answer>(
  run: (...args: Args) => Answer,
): PageOperation<Args, Answer> {
  return { kind: 'inPage', run };
}
