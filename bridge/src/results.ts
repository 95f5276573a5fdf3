/** The answer of an operation whose failures are expected; `error` is a sentence for the user. */
export type OkResult<Data = unknown> = ({ ok: true } & Data) | Refusal;

export interface Refusal {
  ok: false;
  error: string;
}

/** The answer of an operation that opens a file box; `canceled` when nothing was chosen. */
export type DialogResult<Answer> = { canceled: true } | ({ canceled?: false } & Answer);

export type SaveResult = DialogResult<OkResult<{ filePath: string }>>;

/**
 * What a page does something about when a request fails. `unanswered`: nobody knows whether the
 * service has done what it was asked. `login`: it wants to know who asks.
 */
export type FailureCode = 'unanswered' | 'login';

/** A single row that may be missing; pages treat null and no value alike. */
export type Maybe<Row> = Row | null | undefined;
