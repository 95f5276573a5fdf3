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
   * Asks a question. The answer comes as events. The main process stores it, also if it is stopped
   * or breaks off, and even if the page is gone by then. Only closing the window ends it.
   */
  chat: request<[params: RelayRequest, keepIn?: KeepIn | null], StreamStart>(),
  /** Stops an answer. */
  cancel: request<[id: number], void>(),
  /**
   * Finds the answer that is arriving for this chat. The page gets the text so far and the rest as
   * events.
   */
  follow: request<[chat: NonNullable<KeepInChat['chat']>], StreamStart | null>(),
  /** The same for the report of a place. */
  followReport: request<[place: string], (StreamStart & KeepAsReport) | null>(),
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
  chart: request<[params: FortuneRequest, keepIn?: KeepAsReport], StreamStart>(),
  synastry: request<[params: FortuneRequest, keepIn?: KeepAsReport], StreamStart>(),
  cancel: request<[id: number], void>(),
  followReport: request<[place: string], (StreamStart & KeepAsReport) | null>(),
  onEvent: event<AiStreamEvent>(),
};
