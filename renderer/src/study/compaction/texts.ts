import type { ChatMessage, ChatSummary, SentChart } from '@vondrel/bridge';
import { headOf, tailOf } from '../../lib/cutText';
import { withCharts } from '../cases/sentChart';
import type { CompactMsg } from './window';

const SOFT_CHARS = 600;
const HARD_CHARS = 800;
const PER_MSG_CHARS = 2000;

const INSTRUCTION = `你是研习会话的上下文整理助手。请把下面的历史对话压缩成一段摘要，供后续提问参考。
要求：
① 保留用户的研习目标与关注点；
② 保留已经给出的结论与数据，注明命盘与案例名称和关键事实；出现过的精确参数（星曜、宫位、度数、年份等）逐字保留；
③ 保留尚未解决的问题与待办；
④ 不编造，不评判；
⑤ 中文，≤${SOFT_CHARS} 字，分点。`;

/** Shortens a long message to its start and its end. */
export function clipMessage(text: string): string {
  const whole = text.trim();
  if (whole.length <= PER_MSG_CHARS) return whole;
  const half = PER_MSG_CHARS / 2;
  return `${headOf(whole, half)}\n…（中间省略）…\n${tailOf(whole, half)}`;
}

/**
 * The messages that ask the model for a summary. With `before`, the model updates that summary,
 * which is about the charts `summarised`. Every change of chart is marked, so that the summary can
 * name them.
 */
export function buildCompactMessages(
  msgs: readonly CompactMsg[],
  before: ChatSummary | null,
  summarised: readonly SentChart[] = [],
): ChatMessage[] {
  let present: readonly SentChart[] = [];
  const said = msgs
    .map(({ role, content, charts = [] }) => {
      const text = withCharts(clipMessage(content), charts, present);
      if (charts.length > 0) present = charts;
      return `${role === 'user' ? '用户' : '助手'}：${text}`;
    })
    .join('\n\n');
  const history = before
    ? `【上一版摘要（已覆盖更早的对话，无需重复）】\n${withCharts(before.text, summarised, [])}\n\n【本次新增对话】\n${said}`
    : said;
  return [{ role: 'user', content: `${INSTRUCTION}\n\n【历史对话】\n${history}` }];
}

const FENCED = /^```[a-z]*\s*\n([\s\S]*?)\n?```$/i;
const HEADING =
  /^(?:【[^】]{0,20}(?:摘要|对话|上下文)[^】]{0,10}】|(?:历史对话|对话|上下文)?摘要)\s*[:：]?\s*/;

/** Removes headings and code fences that models put around a summary, and limits its length. */
export function normalizeSummary(reply: string): { text: string; truncated: boolean } {
  const whole = reply.trim();
  const inner = (FENCED.exec(whole)?.[1] ?? whole).trim();
  const text = inner.replace(HEADING, '').trim();
  const truncated = text.length > HARD_CHARS;
  return { text: truncated ? headOf(text, HARD_CHARS).trim() : text, truncated };
}
