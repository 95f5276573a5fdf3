import { event, request } from '../declare';
import type {
  AiStreamEvent,
  ChatMessage,
  FortuneRequest,
  KeepAsReport,
  KeepIn,
  KeepInChat,
  RelayRequest,
} from '../records/ai';
import type { OkResult } from '../results';

interface StreamStart {
  /** Names the stream in its events, of which some may arrive before this answer. */
  id: number;
}

export const ai = {
  /**
   * Asks a question; the answer comes as events, and the page stores it. If the page is gone before
   * that, the main process does it as `keepIn` says: what has arrived when the window was closed, and
   * else the whole answer.
   */
  chat: request<[params: RelayRequest, keepIn?: KeepIn | null], StreamStart>(),
  /** The answer on its way for a chat belongs to another one, because another database was opened. */
  moveAnswer: request<[from: KeepInChat['chat'], to: KeepInChat['chat']], void>(),
  /** Of an answer whose page is gone, stores what has arrived. */
  cancel: request<[id: number], void>(),
  /**
   * Finds the answer that is still being received for this chat though its page is gone. The text so far
   * and the rest come as events. The main process stores it.
   */
  follow: request<[chat: KeepInChat['chat']], StreamStart | null>(),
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
  chart: request<[params: FortuneRequest, keepIn?: KeepIn], StreamStart>(),
  synastry: request<[params: FortuneRequest, keepIn?: KeepIn], StreamStart>(),
  /** The same as in `ai`, for a report of this scene that was asked for in this window. */
  follow: request<[scene: string], (StreamStart & KeepAsReport) | null>(),
  cancel: request<[id: number], void>(),
  onEvent: event<AiStreamEvent>(),
};
