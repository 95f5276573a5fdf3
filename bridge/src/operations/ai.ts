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
  /** Identifies the stream in its events. Some events may arrive before this answer. */
  id: number;
}

export const ai = {
  /**
   * Asks a question. The answer comes as events, and the page stores it. If the page is gone before
   * that, the main process stores the answer as `keepIn` says: only what has arrived if the window
   * was closed, otherwise the whole answer.
   */
  chat: request<[params: RelayRequest, keepIn?: KeepIn | null], StreamStart>(),
  /**
   * The answer that is arriving for one chat will be stored in another one, because another
   * database was opened.
   */
  moveAnswer: request<[from: KeepInChat['chat'], to: KeepInChat['chat']], void>(),
  /** Stops an answer. If the page that asked is gone, the text so far is stored. */
  cancel: request<[id: number], void>(),
  /**
   * Finds the answer that is still arriving for this chat although the page that asked is gone.
   * This page gets the text so far and the rest as events. The main process stores the answer.
   */
  follow: request<[chat: KeepInChat['chat']], StreamStart | null>(),
  /** Every event of the answers that this page has asked for or follows. */
  onEvent: event<AiStreamEvent>(),
  /** Summarises a conversation. The answer comes in one piece. */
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
