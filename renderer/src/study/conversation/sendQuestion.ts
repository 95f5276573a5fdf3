import type { ChatMessage, RelayContext } from '@vondrel/bridge';
import { readSetting } from '../../settings/table';
import type { Settings } from '../../settings/types';
import { inputBudget } from '../compaction/budget';
import { buildRelayMessages } from '../compaction/buildRelayMessages';
import { asHistory, WHY_LEFT } from './bubbles';
import type { ConversationState } from './conversationStore';
import { type OpenChat, STUDY_SCENE } from './openChat';

/** A finished question: a conversation only has to send and keep it. */
export interface Question {
  /** What the user typed. This is shown and stored. */
  text: string;
  /** What is sent, including the user's own skill. */
  sentText: string;
  context: RelayContext;
  /** A skill of the online service. */
  skill?: { id: string; name: string };
  /** The cases whose charts go along. */
  caseNames: readonly string[];
}

/** The question behind as much of what was said before as there is room for. */
export const messagesWith = async (
  { sentText, caseNames }: Question,
  { bubbles, summary }: Pick<ConversationState, 'bubbles' | 'summary'>,
  settings: Settings,
) =>
  buildRelayMessages({
    msgs: asHistory(bubbles, caseNames),
    currentText: sentText,
    summary,
    keepRounds: readSetting(settings, 'ai.compact.keepRounds'),
    budget: await inputBudget(settings),
  });

/** With a chat, the main process stores the answer in it if the window closes meanwhile. */
export const sendQuestion = (
  { context, skill, caseNames }: Question,
  messages: ChatMessage[],
  chat: OpenChat | null,
  settings: Settings,
): Promise<{ id: number }> =>
  desk.ai.chat(
    {
      scene: STUDY_SCENE,
      messages,
      ...(Object.keys(context).length > 0 && { context }),
      materialMode: readSetting(settings, 'ai.materialMode'),
      ...(skill && { skillId: skill.id, skillName: skill.name }),
    },
    chat && {
      chat: { id: chat.id, createTime: chat.createTime },
      refChart: caseNames.length > 0,
      bookNames: context.bookNames ?? [],
      whyLeft: WHY_LEFT,
    },
  );
