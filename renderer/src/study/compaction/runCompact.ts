import type { ChatSummary } from '@vondrel/bridge';
import { readSetting } from '../../settings/table';
import type { Settings } from '../../settings/types';
import { chartsOf } from '../cases/sentChart';
import { rowsToBubbles } from '../conversation/bubbles';
import { inputBudget } from './budget';
import { buildCompactMessages, clipMessage, normalizeSummary } from './texts';
import { estimateTokens, estimateWithSafety } from './tokens';
import {
  type CompactMsg,
  coveredMsgs,
  pickCompactWindow,
  sumTokens,
  uncoveredMsgs,
} from './window';

/** The share of the token budget that a conversation may fill before it is summarised. */
const BUDGET_RATIO = 0.75;

/** The chats that are being summarised. */
const inFlight = new Set<number>();

interface CompactOptions {
  chatId: number;
  settings: Settings;
  /**
   * The user asked for a summary. Summarises all older messages again, even if the chat is short.
   */
  isFresh?: boolean;
}

/**
 * Summarises the older messages of a chat. The summary is only sent to the model; the stored
 * messages stay. Resolves to null if no new summary was stored. Never rejects.
 */
export async function runCompact(options: CompactOptions): Promise<ChatSummary | null> {
  const { chatId, settings, isFresh = false } = options;
  if (inFlight.has(chatId)) return null;
  if (!isFresh && !readSetting(settings, 'ai.compact.enabled')) return null;
  inFlight.add(chatId);
  const start = Date.now();
  const fail = (result: string) =>
    desk.track.event('ai_compact_fail', { chatId, result, durationMs: Date.now() - start });
  try {
    const [rows, before, budget] = await Promise.all([
      desk.chatHistory.load(chatId),
      isFresh ? null : desk.chatHistory.getSummary(chatId),
      inputBudget(settings),
    ]);
    const msgs = rowsToBubbles(rows);
    const { toCompact, keep } = pickCompactWindow(
      msgs,
      readSetting(settings, 'ai.compact.keepRounds'),
    );
    const target = uncoveredMsgs(toCompact, before);
    const upToMsgId = target.at(-1)?.dbId;
    if (!upToMsgId) return null;
    const trigger = readSetting(settings, 'ai.compact.triggerTokens');
    const isNeeded =
      sumTokens(target) > Math.min(trigger, 0.6 * budget) ||
      estimateWithSafety(before?.text ?? '') + sumTokens(keep) > BUDGET_RATIO * budget;
    if (!isFresh && !isNeeded) return null;

    const kept = capCompactInput(target, Math.max(2000, Math.floor(0.8 * budget)));
    desk.track.event('ai_compact_trigger', {
      chatId,
      count: kept.length,
      value: sumTokens(kept),
      ...(kept.length < target.length && { result: 'input-capped' }),
    });
    const summarised = chartsOf(coveredMsgs(msgs, before));
    const messages = buildCompactMessages(kept, before, summarised);
    const reply = await desk.ai.compact({ messages });
    if (!reply.ok || !reply.text) {
      fail('request-failed');
      return null;
    }
    const { text, truncated } = normalizeSummary(reply.text);
    if (!text) {
      fail('empty-summary');
      return null;
    }
    const tokens = estimateTokens(text);
    const saved = await desk.chatHistory.saveSummary(chatId, text, upToMsgId, tokens);
    desk.track.event('ai_compact_success', {
      chatId,
      count: kept.length,
      durationMs: Date.now() - start,
      value: tokens,
      ...(truncated && { result: 'truncated' }),
    });
    return saved;
  } catch {
    fail('exception');
    return null;
  } finally {
    inFlight.delete(chatId);
  }
}

/** Returns the newest message and as many earlier ones as fit. */
function capCompactInput(msgs: readonly CompactMsg[], cap: number): readonly CompactMsg[] {
  let start = msgs.length - 1;
  let sum = estimateWithSafety(clipMessage(msgs[start]?.content ?? ''));
  while (start > 0) {
    sum += estimateWithSafety(clipMessage(msgs[start - 1]?.content ?? ''));
    if (sum > cap) break;
    start -= 1;
  }
  return msgs.slice(start);
}
