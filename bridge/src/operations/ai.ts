import { event, request } from '../declare';
import type {
  AiStreamEvent,
  ChatMessage,
  FortuneRequest,
  KeepIn,
  RelayRequest,
} from '../records/ai';
import type { OkResult } from '../results';

interface StreamStart {
  /** Names the stream in its events, of which some may arrive before this answer. */
  id: number;
}

export const ai = {
  /**
   * Asks a question; the answer comes as events. When its window closes before the end, what has arrived
   * is stored in the chat that `keepIn` names.
   */
  chat: request<[params: RelayRequest, keepIn?: KeepIn | null], StreamStart>(),
  cancel: request<[id: number], void>(),
  /** Each step of every answer that this page asked for. */
  onEvent: event<AiStreamEvent>(),
  /** One summary of a conversation, in one piece. */
  compact: request<
    [params: { messages: ChatMessage[]; temperature?: number }],
    OkResult<{ text: string }>
  >(),
};

/** Whole readings, always by the online service. Their ids are counted apart from those of `ai`. */
export const fortune = {
  chart: request<[params: FortuneRequest], StreamStart>(),
  synastry: request<[params: FortuneRequest], StreamStart>(),
  cancel: request<[id: number], void>(),
  onEvent: event<AiStreamEvent>(),
};
