import type { AiEventName } from '@vondrel/bridge';

/** A running answer. */
export interface AiStream {
  /** Stops the answer without an event; does nothing if it has ended. */
  cancel(): void;
  /** Resolves when the answer has ended, also after a failure. Never rejects. */
  done: Promise<AiStreamResult>;
  /** The books whose text was sent; absent if the service reads them itself. */
  sentBooks?: readonly string[];
}

export interface AiStreamResult {
  ok: boolean;
  /** A short code such as `cancelled`, or the sentence that the page got. */
  error?: string;
}

export type Report = (event: { name: AiEventName; data: string }) => void;
export type Say = (name: AiEventName, data: string) => void;

/** A failure whose message can be shown to the user as it is. */
export class StreamFailure extends Error {
  constructor(
    sentence: string,
    readonly code = sentence,
  ) {
    super(sentence);
  }
}

const CANCELLED = new Error('cancelled');
/** In characters. No model writes as much, and a page can hardly show more. */
const LONGEST_ANSWER = 500_000;

/**
 * Runs one answer. `answer` reports its pieces and resolves to the data of the `done` event.
 * `explain` turns a failure into a sentence, unless it is a `StreamFailure`. The page gets one last
 * event, whether the answer succeeds or fails, and none if it was cancelled.
 */
export function startStream(
  report: Report,
  answer: (say: Say, control: AbortController) => Promise<string>,
  explain: (failure: unknown) => string,
): AiStream {
  const control = new AbortController();
  const { signal } = control;
  let length = 0;
  const say: Say = (name, data) => {
    if (signal.aborted) return;
    length += data.length;
    if (length > LONGEST_ANSWER) throw new Error('回答过长，已停止接收');
    report({ name, data });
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
      // Closes the connection.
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

/**
 * Aborts with `late` if the reply doesn't begin in time. The rest of the reply has no time limit.
 */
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
