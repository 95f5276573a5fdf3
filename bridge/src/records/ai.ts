import type { SentChart, StudyChatMsgRow, StudyChatRow } from './chats';

/** One message of a conversation as a model reads it. */
export interface ChatMessage {
  role: 'system' | 'user' | 'assistant';
  content: string;
}

/** A person's notes as they are sent to the AI. `name` is a code, not the person's name. */
export interface NoteRefPayload {
  uid: string;
  name: string;
  /** Oldest first. */
  notes: { time: string; text: string }[];
}

export type AiChannel = 'official' | 'byok';

/** Material that is sent along with a question. */
export interface RelayContext {
  docText?: string;
  /** Short label of the chart material. */
  fateCode?: string;
  personalContext?: string;
  systemType?: string;
  /** Facts of the main chart. */
  chartFacts?: object;
  /** Facts of all charts, when there are several; the first is the main one. */
  chartFactsList?: object[];
  noteRefs?: NoteRefPayload[];
  /** Reference books by their asset ids, and their names in the same order. */
  books?: string[];
  bookNames?: string[];
}

/** A question to the AI. */
export interface RelayRequest {
  scene: string;
  /** The question is the last of them. */
  messages: ChatMessage[];
  context?: RelayContext;
  /** With `search` only the entries that match the question are used, otherwise whole books. */
  materialMode?: string;
  skillId?: string;
  skillName?: string;
  /** This and the two below come from the settings when they are absent. */
  channel?: AiChannel;
  providerId?: string;
  modelId?: string;
  options?: { temperature?: number };
}

/** Where the main process stores an answer. */
export type KeepIn = KeepInChat | KeepAsReport;

/** An answer in a conversation. */
export interface KeepInChat {
  /** Missing if none could be created. */
  chat?: Pick<StudyChatRow, 'id' | 'createTime'>;
  /**
   * Set if the question could not be stored, for example because another program was writing into
   * the archive. It is stored together with its answer, if need be in a new chat like this.
   */
  unstored?: { scene: string; title: string; caseJson: string | null };
  question: string;
  /** The charts that were sent with the question. */
  charts: readonly SentChart[];
  bookNames: readonly string[];
}

/** A report or a further answer below it, which is stored together with its question. */
export interface KeepAsReport {
  /** Names the panel beside a board, or another place where pages show the report. */
  place: string;
  /** A new chat is created if this is missing or no longer in the archive. */
  chat?: Pick<StudyChatRow, 'id' | 'createTime'>;
  scene: string;
  title: string;
  caseJson: string | null;
  question: string;
  /** The text of the report above this answer. */
  before: string;
}

/** A whole reading of one chart or of two. */
export interface FortuneRequest {
  fortuneType: string;
  /** The chart as a text. */
  content: string;
  question?: string;
  chartFacts?: object | null;
  hepanSubtype?: string;
  user1Content?: string;
  user2Content?: string;
  user1Facts?: object | null;
  user2Facts?: object | null;
  noteRefs?: NoteRefPayload[];
  /** A further question about the same chart, with the earlier rounds. */
  followUp?: boolean;
  history?: ChatMessage[];
}

/**
 * One step of an answer. `record_no` and `disclaimer` come from the online service only,
 * `reasoning` from the user's own provider only. The last one is `done` (its data is "truncated" if
 * the model reached its output limit), `error` (a sentence for the user) or `stopped`.
 */
export interface AiStreamEvent {
  id: number;
  name: AiEventName | 'stopped';
  data: string;
  /** Comes with the last step, unless there was nothing to store. */
  stored?: StoredAnswer;
}

export type AiEventName = 'record_no' | 'disclaimer' | 'reasoning' | 'delta' | 'done' | 'error';

/**
 * The answer as it is in the archive. If that could not be written, for example because its file
 * was moved away, the answer is `late`: it will be stored when the file is back.
 */
export type StoredAnswer =
  | {
      chat: StudyChatRow;
      /** Set if the question was stored together with its answer. */
      question?: StudyChatMsgRow;
      answer: StudyChatMsgRow;
    }
  | 'late';
