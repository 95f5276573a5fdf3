import type { AiEventName } from '@vondrel/bridge';

/** An answer on its way. */
export interface AiStream {
  /** Ends it in silence; does nothing when it has ended. */
  cancel(): void;
  /** Settles when it has ended, whichever way; never fails. */
  done: Promise<AiStreamResult>;
}

export interface AiStreamResult {
  ok: boolean;
  /** A short code such as `cancelled`, or the sentence that the page got. */
  error?: string;
}

export type Report = (event: { name: AiEventName; data: string }) => void;
export type Say = (name: AiEventName, data: string) => void;

/** A failure that is already in words for the user. */
export class StreamFailure extends Error {
  constructor(
    sentence: string,
    readonly code = sentence,
  ) {
    super(sentence);
  }
}

const CANCELLED = new Error('cancelled');

/**
 * Runs one answer. `answer` says what comes and gives the data of "done"; `explain` puts other failures
 * than a `StreamFailure` into words. Whatever happens, the stream ends once.
 */
export function startStream(
  report: Report,
  answer: (say: Say, control: AbortController) => Promise<string>,
  explain: (failure: unknown) => string,
): AiStream {
  const control = new AbortController();
  const { signal } = control;
  const say: Say = (name, data) => {
    if (!signal.aborted) report({ name, data });
  };

  async function run(): Promise<AiStreamResult> {
    try {
      const last = await answer(say, control);
      signal.throwIfAborted();
      report({ name: 'done', data: last });
      return { ok: true };
    } catch (failure) {
      if (signal.reason === CANCELLED) return { ok: false, error: CANCELLED.message };
      return refuse(
        report,
        failure instanceof StreamFailure ? failure : new StreamFailure(explain(failure)),
      );
    } finally {
      // Lets go of the connection.
      control.abort();
    }
  }

  return { cancel: () => control.abort(CANCELLED), done: Promise.resolve().then(run) };
}

function refuse(report: Report, { message, code }: StreamFailure): AiStreamResult {
  report({ name: 'error', data: message });
  return { ok: false, error: code };
}

/** For a question that cannot be sent at all. */
export function refusedStream(report: Report, failure: StreamFailure): AiStream {
  return { cancel: () => {}, done: Promise.resolve(refuse(report, failure)) };
}

/** Aborts with `late` when the reply has not begun in time; how long it takes then is its own affair. */
export async function beginsWithin<Reply>(
  limitMs: number,
  control: AbortController,
  late: () => Error,
  reply: () => Promise<Reply>,
): Promise<Reply> {
  const timer = setTimeout(() => control.abort(late()), limitMs);
  try {
    return await reply();
  } finally {
    clearTimeout(timer);
  }
}
