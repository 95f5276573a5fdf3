import type { AiStreamEvent, Unsubscribe } from '@vondrel/bridge';

/** Where answers come from: `desk.ai` and `desk.fortune` share this form. */
interface AnswerSource {
  cancel: (id: number) => Promise<void>;
  onEvent: (listener: (event: AiStreamEvent) => void) => Unsubscribe;
}

export interface AnswerListener {
  /** Everything but the end, in order. */
  onPiece: (name: PieceName, data: string) => void;
  /** Once, unless the answer is cancelled. */
  onEnd: (end: AnswerEnd) => void;
}

type PieceName = 'record_no' | 'disclaimer' | 'reasoning' | 'delta';

export type AnswerEnd =
  | { ok: true; /** The model had no room left. */ truncated: boolean }
  /** `isUnsent`: the question did not go out. */
  | { ok: false; error: unknown; isUnsent: boolean };

/**
 * Asks one question and hears its answer to the end; what is returned cancels it.
 *
 *     const cancel = requestAnswer(desk.ai, () => desk.ai.chat(request), { onPiece, onEnd });
 */
export function requestAnswer(
  source: AnswerSource,
  start: () => Promise<{ id: number }>,
  { onPiece, onEnd }: AnswerListener,
): () => void {
  let id: number | undefined;
  let isOver = false;
  // All answers of the page are heard here, and the first events may come before the id is known.
  const early: AiStreamEvent[] = [];
  const stop = source.onEvent((event) => {
    if (id === undefined) early.push(event);
    else hear(event);
  });

  function end(how: AnswerEnd): void {
    if (isOver) return;
    isOver = true;
    stop();
    onEnd(how);
  }

  function hear({ id: of, name, data }: AiStreamEvent): void {
    if (isOver || of !== id) return;
    if (name === 'done') end({ ok: true, truncated: data === 'truncated' });
    else if (name === 'error') end({ ok: false, error: data, isUnsent: false });
    else onPiece(name, data);
  }

  start().then(
    (started) => {
      id = started.id;
      if (isOver) void source.cancel(id);
      else early.splice(0).forEach(hear);
    },
    (error: unknown) => end({ ok: false, error, isUnsent: true }),
  );

  return () => {
    if (isOver) return;
    isOver = true;
    stop();
    if (id !== undefined) void source.cancel(id);
  };
}
