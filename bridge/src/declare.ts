/** Ends the subscription; may be called more than once. */
export type Unsubscribe = () => void;

/**
 * The page sends a request and gets an answer. `Sent` is the form in which `shape` sends the
 * arguments.
 */
export interface RequestOperation<Args extends unknown[], Answer, Sent extends unknown[] = Args> {
  kind: 'request';
  shape?: (...args: Args) => Sent;
  /** Never set: carries the type of the answer. */
  answer?: [Answer];
}

/** The page sends a message and gets no answer, not even if it fails. */
export interface MessageOperation<Args extends unknown[], Sent extends unknown[] = Args> {
  kind: 'message';
  shape?: (...args: Args) => Sent;
}

/** The main process reports to the pages what has happened. */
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

/** Runs in the page itself and sends nothing. */
export interface PageOperation<Args extends unknown[], Answer> {
  kind: 'inPage';
  run: (...args: Args) => Answer;
}

export function inPage<Args extends unknown[], Answer>(
  run: (...args: Args) => Answer,
): PageOperation<Args, Answer> {
  return { kind: 'inPage', run };
}
