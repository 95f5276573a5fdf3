import type { ChatMessage } from '@vondrel/bridge';

/** The beginning of the application's request to summarise a conversation. */
const INSTRUCTION = '你是研习会话的上下文整理助手';
const HISTORY = '【历史对话】';
const ROOM = 600;

export const wantsSummary = ([first]: readonly ChatMessage[]): boolean =>
  first?.content.startsWith(INSTRUCTION) === true;

/** Lists the beginning of each message. */
export function composeSummary([first]: readonly ChatMessage[]): string {
  const history = first?.content.split(HISTORY).at(-1) ?? '';
  const points = history
    .split('\n')
    .map((line) => /^(用户|助手)：(.+)$/.exec(line.trim()))
    .filter((match) => match !== null)
    .map(([, who, said = '']) => `- ${who === '用户' ? '用户问' : '已答'}：${said.slice(0, 48)}`);
  let room = ROOM;
  const kept = points.filter((point) => (room -= point.length + 1) >= 0);
  return kept.join('\n') || '- 尚无可整理的对话';
}
