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
 * Failures that pages treat in a special way. `unanswered`: there was no valid answer, so the
 * service may or may not have done what it was asked. `login`: the user has to sign in.
 */
export type FailureCode = 'unanswered' | 'login';

/** A single row that may be missing; pages treat null and no value alike. */
export type Maybe<Row> = Row | null | undefined;
