import type { AiStreamEvent, Unsubscribe } from '@vondrel/bridge';

/** The source of answers. `desk.ai` and `desk.fortune` both have this form. */
interface AnswerSource {
  cancel: (id: number) => Promise<void>;
  onEvent: (listener: (event: AiStreamEvent) => void) => Unsubscribe;
}

export interface AnswerListener {
  /** Called for each piece of the answer, in order. */
  onPiece: (name: PieceName, data: string) => void;
  /** Called once at the end, unless the answer is cancelled. */
  onEnd: (end: AnswerEnd) => void;
}

type PieceName = 'record_no' | 'disclaimer' | 'reasoning' | 'delta';

export type AnswerEnd =
  | { ok: true; /** The model reached its output limit. */ truncated: boolean }
  /** `isUnsent`: the question was not sent. */
  | { ok: false; error: unknown; isUnsent: boolean };

/**
 * Asks one question and passes on its answer. Returns a function that cancels it. const cancel =
 * requestAnswer(desk.ai, () => desk.ai.chat(request), { onPiece, onEnd });
 */
export function requestAnswer(
  source: AnswerSource,
  start: () => Promise<{ id: number }>,
  { onPiece, onEnd }: AnswerListener,
): () => void {
  let id: number | undefined;
  let isOver = false;
  // This receives the events of all answers of the page. The first events may arrive before the id
  // is known.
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
