import type { IncomingHttpHeaders, ServerResponse } from 'node:http';
import type { Route, ServiceCall } from '@vondrel/bridge';
import type { Database } from 'better-sqlite3';
import type { SmsCodes } from './smsCodes';

/** One subject of the service, with all that belongs to it. */
export interface Subject {
  /** SQL that makes the tables where they are missing. */
  tables?: string;
  /** Laid in once, when the subject is new to the database. */
  samples?: (state: State) => void;
  /** What a new account finds. */
  welcome?: (state: State, accountId: number) => void;
  /** Does what time has brought about since the last request. */
  due?: (state: State) => void;
  answers: Answer[];
}

/** What the service keeps. */
export interface State {
  db: Database;
  codes: SmsCodes;
  /** A line for whoever watches the service. */
  print: (line: string) => void;
  /** Gives a new account what each subject has for it. */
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

/** Numbers arrive as text where they stood in an address. */
export type Received<Input> = {
  [Name in keyof Input]: number extends Input[Name] ? Input[Name] | string : Input[Name];
};

interface Asked<Input> extends State {
  input: Received<Input>;
  headers: IncomingHttpHeaders;
}

/** Sends something else than data: an event stream or a file. */
export type Sending = (response: ServerResponse, pauseMs: () => number | undefined) => unknown;

export interface Answer {
  route: Route;
  forAll: boolean;
  reply: (asked: Asked<never> & { user: Account | undefined }) => unknown;
}

/**
 * Answers a declared request of somebody who is signed in. It runs in one transaction, waits for
 * nothing, and refuses by throwing a `Refusal`.
 */
export function answer<Input, Reply>(
  { route }: ServiceCall<Input, Reply>,
  reply: (asked: Asked<Input> & { user: Account }) => Reply | Sending,
): Answer {
  return { route, forAll: false, reply: reply as Answer['reply'] };
}

/** The same for everybody; `user` is missing when nobody is signed in. */
export function answerAll<Input, Reply>(
  { route }: ServiceCall<Input, Reply>,
  reply: (asked: Asked<Input> & { user: Account | undefined }) => Reply | Sending,
): Answer {
  return { route, forAll: true, reply: reply as Answer['reply'] };
}

/** A sentence for the user; everything that the request had changed is taken back. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly code = 500,
  ) {
    super(message);
  }
}
