import type { IncomingHttpHeaders, ServerResponse } from 'node:http';
import type { Route, ServiceCall } from '@vondrel/bridge';
import type { Database } from 'better-sqlite3';
import type { SmsCodes } from './smsCodes';

/** One subject of the service, with its tables, its sample data and its answers to requests. */
export interface Subject {
  /** SQL that creates the tables if they are missing. */
  tables?: string;
  /** Adds sample data; runs once, when the subject is new to the database. */
  samples?: (state: State) => void;
  /** Gives a new account what it starts with, such as coins and messages. */
  welcome?: (state: State, accountId: number) => void;
  /** Applies deadlines that have passed; runs before each request. */
  due?: (state: State) => void;
  answers: Answer[];
}

/** The state that all subjects share. */
export interface State {
  db: Database;
  codes: SmsCodes;
  /** Prints a line for the developer who runs the service. */
  print: (line: string) => void;
  /** Calls `welcome` of every subject for a new account. */
  welcome: (accountId: number) => void;
}

export interface Account {
  id: number;
  phone: string;
  nickname: string;
  avatarUrl: string;
  /** Empty without a certificate. */
  certLevel: string;
}

/** Numbers that were part of an address arrive as text. */
export type Received<Input> = {
  [Name in keyof Input]: number extends Input[Name] ? Input[Name] | string : Input[Name];
};

interface Asked<Input> extends State {
  input: Received<Input>;
  headers: IncomingHttpHeaders;
}

/** A reply that writes the response itself, such as an event stream or a file. */
export type Sending = (
  response: ServerResponse,
  how: { send: (data: unknown) => void; pauseMs: () => number | undefined },
) => unknown;

export interface Answer {
  route: Route;
  forAll: boolean;
  reply: (asked: Asked<never> & { user: Account | undefined }) => unknown;
}

/** Files have a route, but no declared reply. */
type Declared<Input, Reply> = Partial<ServiceCall<Input, Reply>> & { route: Route };

/**
 * Answers a declared request that needs a login. `reply` runs in one transaction, so it must not
 * wait for anything. It refuses the request by throwing a `Refusal`.
 */
export function answer<Input, Reply>(
  { route }: Declared<Input, Reply>,
  reply: (asked: Asked<Input> & { user: Account }) => Reply | Sending,
): Answer {
  return { route, forAll: false, reply: reply as Answer['reply'] };
}

/** The same for a request that needs no login; `user` is undefined without one. */
export function answerAll<Input, Reply>(
  { route }: Declared<Input, Reply>,
  reply: (asked: Asked<Input> & { user: Account | undefined }) => Reply | Sending,
): Answer {
  return { route, forAll: true, reply: reply as Answer['reply'] };
}

/** Refuses a request with a sentence for the user. All changes of the request are rolled back. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly code = 500,
  ) {
    super(message);
  }
}
