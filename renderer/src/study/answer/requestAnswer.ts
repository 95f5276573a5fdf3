import type { AiStreamEvent, StoredAnswer, Unsubscribe } from '@vondrel/bridge';

/** The source of answers. `desk.ai` and `desk.fortune` both have this form. */
export interface AnswerSource {
  cancel: (id: number) => Promise<void>;
  onEvent: (listener: (event: AiStreamEvent) => void) => Unsubscribe;
}

export interface AnswerListener {
  /** Called for each piece of the answer, in order. */
  onPiece: (name: PieceName, data: string) => void;
  /** Called once at the end. */
  onEnd: (end: AnswerEnd) => void;
}

type PieceName = 'record_no' | 'disclaimer' | 'reasoning' | 'delta';

export type AnswerEnd = { stored?: StoredAnswer } & (
  | { how: 'done'; /** The model reached its output limit. */ truncated: boolean }
  | { how: 'stopped' }
  /** `isUnsent`: the question was not sent. */
  | { how: 'failed'; error: unknown; isUnsent: boolean }
);

/** An answer while a page shows it. */
export interface ShownAnswer {
  /** Ends the answer. Resolves when what has arrived is stored and `onEnd` was called. */
  stop: () => Promise<void>;
  /** Shows no more of the answer, which goes on in the main process. */
  leave: () => void;
}

/**
 * Asks one question and passes on its answer:
 *
 *     requestAnswer(desk.ai, () => desk.ai.chat(request, keepIn), { onPiece, onEnd });
 */
export function requestAnswer(
  source: AnswerSource,
  start: () => Promise<{ id: number }>,
  { onPiece, onEnd }: AnswerListener,
): ShownAnswer {
  let id: number | undefined;
  let isOver = false;
  let isStopped = false;
  let tellOver = () => {};
  const over = new Promise<void>((resolve) => (tellOver = resolve));
  // This receives the events of all answers of the page. The first events may arrive before the id
  // is known.
  const early: AiStreamEvent[] = [];
  const stopHearing = source.onEvent((event) => {
    if (id === undefined) early.push(event);
    else hear(event);
  });

  function leave(): void {
    isOver = true;
    stopHearing();
    tellOver();
  }
  function end(how: AnswerEnd): void {
    if (isOver) return;
    leave();
    onEnd(how);
  }

  function hear({ id: of, name, data, stored }: AiStreamEvent): void {
    if (isOver || of !== id) return;
    if (name === 'done') end({ how: name, truncated: data === 'truncated', stored });
    else if (name === 'stopped') end({ how: name, stored });
    else if (name === 'error') end({ how: 'failed', error: data, isUnsent: false, stored });
    else onPiece(name, data);
  }

  start().then(
    (started) => {
      id = started.id;
      if (isStopped) void source.cancel(id);
      early.splice(0).forEach(hear);
    },
    (error: unknown) => end({ how: 'failed', error, isUnsent: true }),
  );

  return {
    leave,
    stop() {
      isStopped = true;
      if (id !== undefined) void source.cancel(id);
      // Nothing has arrived yet, so the user needn't wait.
      else end({ how: 'stopped' });
      return over;
    },
  };
}
