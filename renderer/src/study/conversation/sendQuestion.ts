import type { ChatMessage, KeepInChat, RelayContext, SentChart } from '@vondrel/bridge';
import { readSetting } from '../../settings/table';
import type { Settings } from '../../settings/types';
import { inputBudget } from '../compaction/budget';
import { buildRelayMessages } from '../compaction/buildRelayMessages';
import type { ConversationState } from './conversationStore';
import { type OpenChat, STUDY_SCENE } from './openChat';

/** A complete question, which a conversation only has to send and store. */
export interface Question {
  /** What the user typed. This is shown and stored. */
  text: string;
  /** The text that is sent. Includes the user's own skill. */
  sentText: string;
  context: RelayContext;
  /** A skill of the online service. */
  skill?: { id: string; name: string };
  /** The charts in `context`. */
  charts: readonly SentChart[];
}

/** The chat of a question. `unstored` is set if the question could not be stored in it. */
export interface KeptQuestion extends Pick<KeepInChat, 'unstored'> {
  chat: OpenChat | null;
}

/** The question after as many earlier messages as fit. */
export const messagesWith = async (
  { sentText, charts }: Question,
  { bubbles, summary }: Pick<ConversationState, 'bubbles' | 'summary'>,
  settings: Settings,
) =>
  buildRelayMessages({
    msgs: bubbles,
    currentText: sentText,
    charts,
    summary,
    keepRounds: readSetting(settings, 'ai.compact.keepRounds'),
    budget: await inputBudget(settings),
  });

/** Sends a question. The main process stores the answer, and the question if it is not stored yet. */
export const sendQuestion = (
  { text, context, skill, charts }: Question,
  messages: ChatMessage[],
  { chat, unstored }: KeptQuestion,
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
    {
      ...(chat && { chat: { id: chat.id, createTime: chat.createTime } }),
      ...(unstored && { unstored }),
      question: text,
      charts,
      bookNames: context.bookNames ?? [],
    },
  );
