import { BROKE_OFF, type ChatRole, type StudyChatMsgRow } from '@vondrel/bridge';
import { endedText } from '../../answers/markdown/parseMd';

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
   * True if charts were sent with the question; `caseNames` has the names of their cases. Messages
   * of older versions have no names and get those of the chat's cases when it is read.
   */
  refChart: boolean;
  caseNames?: readonly string[];
  /** The reason why the answer failed. `content` has the part that had arrived. */
  err?: string;
  streaming?: boolean;
  /** The model reached its output limit. */
  truncated?: boolean;
  /** The message could not be stored and will be gone after a restart. */
  isUnsaved?: boolean;
}

let lastId = 0;

export const makeBubble = (bubble: Omit<StudyBubble, 'id'>): StudyBubble => ({
  id: ++lastId,
  ...bubble,
});

/** The text that is stored for a failed answer. */
export const failureText = (arrived: string, err: string): string =>
  arrived ? arrived + BROKE_OFF + err : err;

export const WHY_LEFT = '离开时回答还没有写完，发送「继续」可以接着写';

/** An answer that was cut off because the user left. The next question can continue it. */
export const leftText = (arrived: string): string => arrived + BROKE_OFF + WHY_LEFT;

/**
 * The text of a stored answer. If the page was closed, the answer may have ended within a chart,
 * which has to be closed before the remark.
 */
export function answerText(stored: string): string {
  const at = stored.lastIndexOf(BROKE_OFF);
  return at < 0 ? endedText(stored) : endedText(stored.slice(0, at)) + stored.slice(at);
}

/** Splits a stored failure into the answer, if any had arrived, and the reason. */
function failureOf(stored: string): Pick<StudyBubble, 'content' | 'err'> {
  const at = stored.lastIndexOf(BROKE_OFF);
  if (at >= 0) return { content: stored.slice(0, at), err: stored.slice(at + BROKE_OFF.length) };
  const err = stored.trim() ? stored : '该回答生成失败（未保存错误详情），可重新提问。';
  return { content: '', err };
}

/** Converts stored messages. An answer takes over `refChart` and `caseNames` from its question. */
export function rowsToBubbles(rows: readonly StudyChatMsgRow[]): StudyBubble[] {
  let wasReferenced = false;
  let names: Pick<StudyBubble, 'caseNames'> = {};
  return rows.map(({ id, role, content, refChart, caseNames, isErr }) => {
    const text = content ?? '';
    const isOwn = refChart === 1;
    if (role === 'user') {
      wasReferenced = isOwn;
      names = caseNames ? { caseNames: JSON.parse(caseNames) as string[] } : {};
    }
    return makeBubble({
      dbId: id,
      role: role === 'user' ? 'user' : 'assistant',
      content: role === 'user' ? text : answerText(text),
      refChart: isOwn || wasReferenced,
      ...names,
      ...(isErr === 1 && failureOf(text)),
    });
  });
}

/**
 * The earlier messages for a question about the cases `asked`. Questions about other cases are
 * marked with their names.
 */
export const asHistory = (
  bubbles: readonly StudyBubble[],
  asked: readonly string[],
): readonly StudyBubble[] =>
  bubbles.map((bubble) => {
    const { role, refChart, caseNames = [], content } = bubble;
    const isOther = role === 'user' && refChart && caseNames.join() !== asked.join();
    if (!isOther || caseNames.length === 0) return bubble;
    return { ...bubble, content: `（已引用案例：${caseNames.join('、')}）\n${content}` };
  });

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
