import { BROKE_OFF, type ChatRole, type StudyChatMsgRow } from '@vondrel/bridge';
import { endedText } from '../../answers/markdown/parseMd';

/** One message as it is shown. */
export interface StudyBubble {
  /** Unique in this page. */
  id: number;
  /** Of the stored message, once there is one. */
  dbId?: number;
  role: ChatRole;
  content: string;
  /** How the model came to it; never stored. */
  reasoning?: string;
  /**
   * The charts of these cases went along. What an older version stored has no names: the cases of the
   * chat stand for them, once they are read.
   */
  refChart: boolean;
  caseNames?: readonly string[];
  /** Why it failed; what had arrived before stands above. */
  err?: string;
  streaming?: boolean;
  /** The model had no room left. */
  truncated?: boolean;
  /** It is not in the archive and will be gone after a restart. */
  isUnsaved?: boolean;
}

let lastId = 0;

export const makeBubble = (bubble: Omit<StudyBubble, 'id'>): StudyBubble => ({
  id: ++lastId,
  ...bubble,
});

/** A failure as it is stored. */
export const failureText = (arrived: string, err: string): string =>
  arrived ? arrived + BROKE_OFF + err : err;

export const WHY_LEFT = '离开时回答还没有写完，发送「继续」可以接着写';

/** An answer that was cut off because the user left. The next question can continue it. */
export const leftText = (arrived: string): string => arrived + BROKE_OFF + WHY_LEFT;

/**
 * An answer as it is read. If its page was gone, it was stored as it came and may have ended within a
 * chart, which ends before the remark.
 */
export function answerText(stored: string): string {
  const at = stored.lastIndexOf(BROKE_OFF);
  return at < 0 ? endedText(stored) : endedText(stored.slice(0, at)) + stored.slice(at);
}

/** Of most failures there is only the reason. */
function failureOf(stored: string): Pick<StudyBubble, 'content' | 'err'> {
  const at = stored.lastIndexOf(BROKE_OFF);
  if (at >= 0) return { content: stored.slice(0, at), err: stored.slice(at + BROKE_OFF.length) };
  const err = stored.trim() ? stored : '该回答生成失败（未保存错误详情），可重新提问。';
  return { content: '', err };
}

/** An answer counts as asked with a chart when its question was, and about the same cases. */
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

/** The messages sent with a question about the cases `asked`. Others name their own cases. */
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

/** Whether a message is exported. Texts and drawings of an export must use the same test. */
export const isFinished = ({ streaming, err, content }: StudyBubble): boolean =>
  !streaming && !err && content.trim() !== '';
