import type {
  EventOperation,
  MessageOperation,
  PageOperation,
  RequestOperation,
  Unsubscribe,
} from './declare';
import { operations } from './operations';

export type Operations = typeof operations;
export type Group = keyof Operations;

/** How a page calls an operation. */
type PageSide<Operation> =
  Operation extends RequestOperation<infer Args, infer Answer, infer _Sent>
    ? (...args: Args) => Promise<Answer>
    : Operation extends MessageOperation<infer Args, infer _Sent>
      ? (...args: Args) => void
      : Operation extends EventOperation<infer Payload>
        ? (callback: (payload: Payload) => void) => Unsubscribe
        : Operation extends PageOperation<infer Args, infer Answer>
          ? (...args: Args) => Answer
          : never;

/** Version texts to show to the user. */
export interface Versions {
  shell: string;
  engine: string;
  runtime: string;
}

/** The object through which pages reach the main process. */
export type Desk = {
  readonly platform: string;
  readonly versions: Versions;
  /**
   * The same for everything that belongs to one action of this account. Another one may sign in
   * between two requests, and the online service would then get the rest in its name. Such requests
   * are refused and not sent.
   */
  readonly as: (uid: string) => Desk;
} & {
  readonly [G in Group]: {
    readonly [M in keyof Operations[G]]: PageSide<Operations[G][M]>;
  };
};

/** Carries the messages between one page and the main process. */
export interface Port {
  request(name: string, args: unknown[]): Promise<unknown>;
  send(name: string, args: unknown[]): void;
  on(name: string, listener: (payload: unknown) => void): Unsubscribe;
  readonly platform: string;
  readonly versions: Versions;
}

type AnyOperation =
  | { kind: 'request' | 'message' | 'event'; shape?: (...args: never[]) => unknown[] }
  | PageOperation<never[], unknown>;

export function createDesk(port: Port): Desk {
  const desk: Record<string, unknown> = {
    platform: port.platform,
    versions: Object.freeze({ ...port.versions }),
    as: (uid: string) => createDesk(portFor(port, uid)),
  };
  for (const [group, declared] of Object.entries(operations)) {
    const calls = Object.entries(declared as Record<string, AnyOperation>).map(
      ([method, operation]) => [method, pageSide(port, `${group}.${method}`, operation)] as const,
    );
    desk[group] = Object.freeze(Object.fromEntries(calls));
  }
  return Object.freeze(desk) as Desk;
}

/** In front of the name of a request that belongs to one account. Its first argument is the uid. */
export const FOR_ACCOUNT = 'as ';

const portFor = (port: Port, uid: string): Port => ({
  ...port,
  request: (name, args) => port.request(FOR_ACCOUNT + name, [uid, ...args]),
});

function pageSide(port: Port, name: string, operation: AnyOperation) {
  if (operation.kind === 'inPage') return operation.run;
  const { kind, shape } = operation;
  const sent = (args: unknown[]) => (shape ? shape(...(args as never[])) : args);
  switch (kind) {
    case 'request':
      return async (...args: unknown[]) => port.request(name, sent(args));
    case 'message':
      return (...args: unknown[]) => port.send(name, sent(args));
    case 'event':
      return (callback: (payload: unknown) => void) => port.on(name, callback);
  }
}
