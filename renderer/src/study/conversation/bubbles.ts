import {
  BROKE_OFF,
  type ChatRole,
  endedText,
  type SentChart,
  type StudyChatMsgRow,
} from '@vondrel/bridge';
import { friendlyAiError } from '../answer/friendlyAiError';
import type { AnswerEnd } from '../answer/requestAnswer';
import { storedCharts } from '../cases/sentChart';

/** A message on screen. */
export interface StudyBubble {
  /** Unique in this page. */
  id: number;
  /** The id of the stored message, once it is stored. */
  dbId?: number;
  role: ChatRole;
  content: string;
  /** The reasoning of the model; never stored. */
  reasoning?: string;
  /**
   * True if charts were sent with the question. Messages from before 1.0.0 don't say which, and get
   * those of the chat's cases when the chat is read.
   */
  refChart: boolean;
  charts?: readonly SentChart[];
  /** The reason why the answer failed. `content` has the part that had arrived. */
  err?: string;
  streaming?: boolean;
  /** The model reached its output limit. */
  truncated?: boolean;
  /** The message could not be stored. `late`: it will be, once the file of the archive is back. */
  unsaved?: 'late' | 'never';
}

let lastId = 0;

export const makeBubble = (bubble: Omit<StudyBubble, 'id'>): StudyBubble => ({
  id: ++lastId,
  ...bubble,
});

/**
 * The text of a stored answer. Builds before 1.0.0 have stored answers that end within a chart,
 * which has to be closed before the remark.
 */
export function answerText(stored: string): string {
  const at = stored.lastIndexOf(BROKE_OFF);
  return at < 0 ? endedText(stored) : endedText(stored.slice(0, at)) + stored.slice(at);
}

/** Splits a stored failure into the answer, if any had arrived, and the reason. */
function failureOf(stored: string): Pick<StudyBubble, 'content' | 'err'> {
  const at = stored.lastIndexOf(BROKE_OFF);
  const why = at < 0 ? stored : stored.slice(at + BROKE_OFF.length);
  return {
    content: at < 0 ? '' : stored.slice(0, at),
    err: why.trim() ? friendlyAiError(why) : '该回答生成失败（未保存错误详情），可重新提问。',
  };
}

/**
 * Converts stored messages. An answer takes over `refChart` and `charts` from its question. `usual`
 * are the charts of questions that were stored without any.
 */
export function rowsToBubbles(
  rows: readonly StudyChatMsgRow[],
  usual?: StudyBubble['charts'],
): StudyBubble[] {
  let wasReferenced = false;
  let charts: StudyBubble['charts'];
  return rows.map((row) => {
    const { id, role, content, refChart, isErr } = row;
    const text = content ?? '';
    const isOwn = refChart === 1;
    if (role === 'user') {
      wasReferenced = isOwn;
      charts = isOwn ? (storedCharts(row) ?? usual) : undefined;
    }
    return makeBubble({
      dbId: id,
      role: role === 'user' ? 'user' : 'assistant',
      content: role === 'user' ? text : answerText(text),
      refChart: isOwn || wasReferenced,
      ...(charts && { charts }),
      ...(isErr === 1 && failureOf(text)),
    });
  });
}

/** What changes in the bubble of an answer when it ends. `arrived` is its text so far. */
export function endedAnswer(end: AnswerEnd, arrived: string): Partial<StudyBubble> {
  const { how, stored } = end;
  const ended = { streaming: false, ...(how === 'done' && end.truncated && { truncated: true }) };
  if (typeof stored === 'object') {
    const { id, content, isErr } = stored.answer;
    const text = content ?? '';
    // The disclaimer of a stopped answer is only stored.
    const shown = { content: how === 'stopped' ? arrived : text };
    return { ...ended, dbId: id, ...(isErr === 1 ? failureOf(text) : shown) };
  }
  const err = how === 'failed' ? friendlyAiError(end.error) : undefined;
  const unsaved = arrived || err ? (stored ?? 'never') : undefined;
  return { ...ended, content: arrived, ...(err && { err }), ...(unsaved && { unsaved }) };
}

/** Sorts messages by their stored order. An unstored one stays behind the one before it. */
export function inOrder(bubbles: readonly StudyBubble[]): StudyBubble[] {
  let at = 0;
  return bubbles
    .map((bubble) => ({ bubble, at: (at = bubble.dbId ?? at) }))
    .toSorted((a, b) => a.at - b.at)
    .map(({ bubble }) => bubble);
}

/**
 * Tells whether a message is exported. The texts and the drawings of an export must use the same
 * test.
 */
export const isFinished = ({ streaming, err, content }: StudyBubble): boolean =>
  !streaming && !err && content.trim() !== '';
