import type { EventOperation, MessageOperation, RequestOperation } from './declare';
import type { Group, Operations } from './desk';

/**
 * The handler of an operation in the main process. With `fromPage` it also learns which page asks.
 */
type MainSide<Operation, Sender> =
  Operation extends RequestOperation<infer _Args, infer Answer, infer Sent>
    ? Handler<Sent, Answer | Promise<Answer>, Sender>
    : Operation extends MessageOperation<infer _Args, infer Sent>
      ? Handler<Sent, void, Sender>
      : never;

export type Handler<Args extends unknown[], Answer, Sender> =
  | ((...args: Args) => Answer)
  | FromPage<Args, Answer, Sender>;

/** A handler that is also told which page sent the message. */
export interface FromPage<Args extends unknown[], Answer, Sender> {
  fromPage: (sender: Sender, ...args: Args) => Answer;
}

/** One handler for each request and message of `desk`. */
export type Handlers<Sender> = {
  [G in Group]: {
    [
      M in keyof Operations[G] as Operations[G][M] extends { kind: 'event' | 'inPage' } ? never : M
    ]: MainSide<Operations[G][M], Sender>;
  };
};

type EventsOf<G extends Group> = {
  [
    M in keyof Operations[G] & string as Operations[G][M] extends { kind: 'event' }
      ? `${G}.${M}`
      : never
  ]: Operations[G][M] extends EventOperation<infer Payload> ? Payload : never;
};

type Union<T> = (T extends unknown ? (value: T) => void : never) extends (value: infer I) => void
  ? I
  : never;

/** The payload of each event, by the name under which it travels. */
export type Events = Union<{ [G in Group]: EventsOf<G> }[Group]>;
