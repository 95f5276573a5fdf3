/*
 * Keeps chats with their messages and a running summary for each chat. `saveAnswer` records a
 * whole round by calling the smaller functions inside one transaction, where their own
 * transactions become savepoints, so a failure undoes the round. Saving a message also stamps its
 * chat, and `listStudyChats` sorts by that stamp. The summary lives in the chat's own row and so
 * disappears with it.
 */
import type {
  ChatRole,
  ChatSummary,
  SentChart,
  StoredAnswer,
  StudyChatListRow,
  StudyChatMsgRow,
  StudyChatRow,
} from '@vondrel/bridge';
import type { HandlersOf } from '../../lib/handlersOf';
import { getDb } from '../connection';
import { timeStamp } from '../stamps';

/**
 * Reads the row back, so that the result also has the columns that the insert doesn't name.
 */
export function createStudyChat(scene: string, title = ''): StudyChatRow {
  const now = timeStamp();
  const { lastInsertRowid } = getDb()
    .prepare('insert into study_chat (scene, title, createTime, updateTime) values (?, ?, ?, ?)')
    .run(scene, title, now, now);
  return getStudyChat(lastInsertRowid)!;
}

export function saveStudyChatMsg(
  chatId: number,
  role: ChatRole,
  content: string,
  refChart: 0 | 1,
  isErr: 0 | 1,
  charts: readonly SentChart[] = [],
): StudyChatMsgRow {
  const db = getDb();
  const now = timeStamp();
  // An empty list is stored as null, not as '[]'.
  const stored = (list: readonly unknown[]) => (list.length > 0 ? JSON.stringify(list) : null);
  // Builds before 1.0.0, which start again if an update fails, may only read the names.
  const names = charts.map(({ cited }) => cited);
  // The message is inserted before it is known whether the chat still exists. If the update below
  // finds no chat, the error rolls the insert back, so no message is left without a chat.
  return db.transaction(() => {
    const { lastInsertRowid } = db
      .prepare(
        `insert into study_chat_msg
           (chatId, role, content, refChart, isErr, createTime, caseNames, charts)
         values (?, ?, ?, ?, ?, ?, ?, ?)`,
      )
      .run(chatId, role, content, refChart, isErr, now, stored(names), stored(charts));
    const { changes } = db
      .prepare('update study_chat set updateTime = ? where id = ?')
      .run(now, chatId);
    if (changes === 0) throw new Error('这个会话已被删除');
    return db
      .prepare<[number | bigint], StudyChatMsgRow>('select * from study_chat_msg where id = ?')
      .get(lastInsertRowid)!;
  })();
}

type KnownChat = Pick<StudyChatRow, 'id' | 'createTime'>;

/** An answer and its question. */
export interface Answered {
  /** A new chat is created if this is missing or not in the archive. */
  chat?: KnownChat;
  /**
   * The scene, the title and `caseJson` matter only when a chat is created; an existing chat keeps
   * its own.
   */
  scene: string;
  title: string;
  caseJson: string | null;
  /**
   * Empty if there is none.
   */
  recordNo: string;
  question: string;
  /** The chat has the question already. */
  isAsked: boolean;
  /** The charts that were sent with the question. Answers kept before 1.0.0 may have none. */
  charts?: readonly SentChart[];
  text: string;
  /**
   * Marks the answer, not the question.
   */
  isErr: boolean;
}

/**
 * Finds or creates the chat, then adds the question if needed and the answer. The result has a
 * `question` only if this call stored one.
 */
export function saveAnswer(answered: Answered): Exclude<StoredAnswer, string> {
  const { chat, scene, title, caseJson, recordNo, question, isAsked, charts = [], text } = answered;
  const refChart = charts.length > 0 ? 1 : 0;
  return getDb().transaction(() => {
    const found = chat && findStudyChat(chat);
    const { id } = found ?? createStudyChat(scene, title);
    if (!found && caseJson) setStudyChatCase(id, caseJson);
    // An empty number must not be stored. `setStudyChatRecordNo` replaces only null, so '' would
    // keep out the real number later.
    if (recordNo) setStudyChatRecordNo(id, recordNo);
    // `isAsked` counts only if the chat was found. A chat created just now is empty and needs the
    // question in any case.
    const asked =
      found && isAsked
        ? {}
        : { question: saveStudyChatMsg(id, 'user', question, refChart, 0, charts) };
    // The charts are stored with the question alone; the answer just shares the `refChart` flag.
    const answer = saveStudyChatMsg(id, 'assistant', text, refChart, answered.isErr ? 1 : 0);
    // Read last, so that the chat has the number and times set above.
    return { chat: getStudyChat(id)!, ...asked, answer };
  })();
}

/** Undefined if another chat has this id, because the chat is from another archive. */
export function findStudyChat({ id, createTime }: KnownChat): StudyChatRow | undefined {
  // Ids start again in every archive, so the creation time must agree as well. A missing chat
  // gives undefined here, too.
  const found = getStudyChat(id);
  return found?.createTime === createTime ? found : undefined;
}

function renameStudyChat(chatId: number, title: string): void {
  getDb()
    .prepare('update study_chat set title = ?, updateTime = ? where id = ?')
    .run(title, timeStamp(), chatId);
}

/**
 * Null removes the case. The new time also moves the chat up in the list.
 */
function setStudyChatCase(chatId: number, caseJson: string | null): void {
  getDb()
    .prepare('update study_chat set caseJson = ?, updateTime = ? where id = ?')
    .run(caseJson ?? null, timeStamp(), chatId);
}

/** A chat keeps the first number that it was given. */
export function setStudyChatRecordNo(chatId: number, recordNo: string): void {
  // After 'R1', a call with 'R2' changes nothing and reports nothing, while 'R1' again just renews
  // the time.
  getDb()
    .prepare(
      `update study_chat set recordNo = ?, updateTime = ?
       where id = ? and (recordNo is null or recordNo = ?)`,
    )
    .run(recordNo, timeStamp(), chatId, recordNo);
}

/**
 * Without a prefix the pattern is '%', which fits any scene. 'fortune' becomes 'fortune%' and
 * finds 'fortune_chart'. Chats of the same second are listed newest first.
 */
export function listStudyChats(limit = 30, scenePrefix?: string | null): StudyChatListRow[] {
  return getDb()
    .prepare<[string, number], StudyChatListRow>(
      `select c.*, (select count(*) from study_chat_msg m where m.chatId = c.id) as msgCount
       from study_chat c where c.scene like ?
       order by c.updateTime desc, c.id desc limit ?`,
    )
    .all(`${(scenePrefix ?? '').trim()}%`, limit);
}

export function getStudyChat(chatId: number | bigint): StudyChatRow | undefined {
  return getDb()
    .prepare<[number | bigint], StudyChatRow>('select * from study_chat where id = ?')
    .get(chatId);
}

/** The chat's messages, oldest first. */
export function loadStudyChat(chatId: number): StudyChatMsgRow[] {
  return getDb()
    .prepare<[number], StudyChatMsgRow>('select * from study_chat_msg where chatId = ? order by id')
    .all(chatId);
}

/**
 * An answer that arrives after this is refused by `saveStudyChatMsg`.
 */
export function deleteStudyChat(chatId: number): void {
  const db = getDb();
  db.transaction(() => {
    db.prepare('delete from study_chat_msg where chatId = ?').run(chatId);
    db.prepare('delete from study_chat where id = ?').run(chatId);
  })();
}

/**
 * An empty summary counts as none, just like a missing chat.
 */
export function getChatSummary(chatId: number): ChatSummary | null {
  const chat = getStudyChat(chatId);
  if (!chat?.summary) return null;
  return {
    text: chat.summary,
    upToMsgId: chat.summaryUpToMsgId ?? 0,
    tokens: chat.summaryTokens ?? 0,
    time: chat.summaryTime ?? '',
    version: chat.summaryVersion ?? 0,
  };
}

/**
 * Raises the version by one, from 0 if there was none. An empty text is stored and counted as
 * well, but the result is then null, as it is for a missing chat.
 */
export function saveChatSummary(
  chatId: number,
  text: string,
  upToMsgId: number,
  tokens: number,
): ChatSummary | null {
  const now = timeStamp();
  getDb()
    .prepare(
      `update study_chat set
         summary = ?, summaryUpToMsgId = ?, summaryTokens = ?, summaryTime = ?,
         summaryVersion = ifnull(summaryVersion, 0) + 1, updateTime = ?
       where id = ?`,
    )
    .run(text, upToMsgId, tokens, now, now, chatId);
  return getChatSummary(chatId);
}

/** Keeps the version number, so that the next summary gets a higher one. */
export function clearChatSummary(chatId: number): void {
  // Leaves `updateTime` alone, so clearing doesn't move the chat in the list.
  getDb()
    .prepare(
      `update study_chat set
         summary = null, summaryUpToMsgId = null, summaryTokens = null, summaryTime = null
       where id = ?`,
    )
    .run(chatId);
}

export const chatHandlers: HandlersOf<'chatHistory'> = {
  create: (scene, title) => createStudyChat(scene, title ?? ''),
  // Any role but 'assistant' is stored as 'user'. The flags become 0 or 1, because better-sqlite3
  // can't bind booleans.
  saveMsg: (chatId, role, content, refChart, isErr, charts) =>
    saveStudyChatMsg(
      chatId,
      role === 'assistant' ? 'assistant' : 'user',
      content,
      refChart ? 1 : 0,
      isErr ? 1 : 0,
      charts,
    ),
  rename: renameStudyChat,
  setCase: setStudyChatCase,
  setRecordNo: setStudyChatRecordNo,
  // A default parameter replaces undefined but not null, so a null limit is handled here.
  list: (limit, scenePrefix) => listStudyChats(limit ?? 30, scenePrefix),
  get: (chatId) => getStudyChat(chatId) ?? null,
  load: loadStudyChat,
  delete: deleteStudyChat,
  getSummary: getChatSummary,
  saveSummary: saveChatSummary,
  clearSummary: clearChatSummary,
};
