import { BROKE_OFF, endedText, ensureBookDisclaimer } from '@vondrel/bridge';
import type { KeepAsReport, KeepIn, KeepInChat, StoredAnswer } from '@vondrel/bridge';
import { archiveInUse, asNobody, inArchive } from '../db/connection';
import type { Archive } from '../db/connection';
import { findStudyChat, saveAnswer } from '../db/dao/chats';
import type { Answered } from '../db/dao/chats';
import { storeLater } from '../kept/lateAnswers';

/** What has arrived of an answer. */
export interface Arrived {
  text: string;
  /** Stored below the text of a report. In a conversation the page shows them elsewhere. */
  disclaimers: string[];
  recordNo: string;
}

/** How an answer has ended. `left`: its window was closed. */
export type Ending = 'whole' | 'stopped' | 'left' | { error: string };

/** Stores an answer in the archive in which its question was asked. */
export interface Keeper {
  archive: Archive;
  /**
   * Returns undefined if there is nothing to store. Without `sentBooks` the answer is based on all
   * books that were chosen.
   */
  keep: (
    arrived: Arrived,
    ending: Ending,
    sentBooks?: readonly string[],
  ) => StoredAnswer | undefined;
}

/** Call this while the question is being asked, because another archive may be open later. */
export function keeperOf(keepIn: KeepIn): Keeper {
  const archive = archiveInUse();
  const isReport = 'place' in keepIn;
  const answeredWith = isReport ? inReport(keepIn) : inChat(keepIn);
  return {
    archive,
    keep(...answer) {
      const answered = answeredWith(...answer);
      return answered.text.trim() ? asNobody(() => store(archive, answered, isReport)) : undefined;
    },
  };
}

type AnsweredWith = (...answer: Parameters<Keeper['keep']>) => Answered;

function inChat({ chat, unstored, question, charts, bookNames }: KeepInChat): AnsweredWith {
  const { scene = '', title, caseJson } = unstored ?? (chat && findStudyChat(chat)) ?? {};
  const place = { chat, scene, title: title ?? '', caseJson: caseJson ?? null, recordNo: '' };
  return ({ text }, ending, sentBooks = bookNames) => {
    const isErr = typeof ending === 'object';
    const said = isErr ? endedText(text) : ensureBookDisclaimer(endedText(text), sentBooks);
    const why = isErr ? ending.error : ending === 'left' && said && CONTINUED;
    return { ...place, question, isAsked: !unstored, charts, text: withReason(said, why), isErr };
  };
}

function inReport({ place: _, before, ...round }: KeepAsReport): AnsweredWith {
  return ({ text, disclaimers, recordNo }, ending) => {
    const said = [endedText(text), ...disclaimers.map((each) => `\n\n> ${each}`)].join('');
    const why = typeof ending === 'object' ? ending.error : ending === 'left' && CUT_OFF;
    return {
      ...round,
      recordNo,
      isAsked: false,
      // A question that was not answered can be asked again.
      text: text || ending === 'whole' ? before + withReason(said, why) : '',
      isErr: false,
    };
  };
}

const CONTINUED = '离开时回答还没有写完，发送「继续」可以接着写';
const CUT_OFF = '离开时还没有写完';

function withReason(text: string, why: string | false): string {
  if (!why) return text;
  return text ? text + BROKE_OFF + why : why;
}

function store(archive: Archive, answered: Answered, isReport: boolean): StoredAnswer | undefined {
  try {
    if (!isReport && isDeleted(archive, answered)) return undefined;
    return inArchive(archive, () => saveAnswer(answered));
  } catch (error) {
    console.error('[ai] 回答暂时没有存下，稍后再存:', error);
    storeLater(archive, answered);
    return 'late';
  }
}

/** True if the user has deleted the conversation while the answer was being written. */
const isDeleted = (archive: Archive, { chat }: Answered): boolean =>
  archive === archiveInUse() && chat !== undefined && !findStudyChat(chat);
