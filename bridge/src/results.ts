/** The answer of an operation whose failures are expected; `error` is a sentence for the user. */
export type OkResult<Data = unknown> = ({ ok: true } & Data) | Refusal;

export interface Refusal {
  ok: false;
  error: string;
}

/** The answer of an operation that opens a file box; `canceled` when nothing was chosen. */
export type DialogResult<Answer> = { canceled: true } | ({ canceled?: false } & Answer);

export type SaveResult = DialogResult<OkResult<{ filePath: string }>>;

/** A single row that may be missing; pages treat null and no value alike. */
export type Maybe<Row> = Row | null | undefined;
