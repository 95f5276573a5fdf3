import { BROKE_OFF, ensureBookDisclaimer } from '@vondrel/bridge';
import type { KeepIn } from '@vondrel/bridge';
import { getStudyChat, saveReport, saveStudyChatMsg } from '../db/dao/chats';

/** What has arrived of an answer. */
export interface Arrived {
  text: string;
  /** Stored below the text of a report. In a conversation the page shows them elsewhere. */
  disclaimers: string[];
  recordNo: string;
}

/** Why an answer is incomplete. */
export interface Broken {
  why: string;
  isErr: boolean;
}

/** Stores an answer whose page is gone. */
export function keepAnswer(keepIn: KeepIn, arrived: Arrived, broken?: Broken | null): void {
  try {
    if ('round' in keepIn) {
      const { round, before } = keepIn;
      if (!arrived.text) return;
      const disclaimers = arrived.disclaimers.map((text) => `\n\n> ${text}`);
      saveReport({
        ...round,
        recordNo: round.recordNo || arrived.recordNo,
        text: before + withReason(arrived.text + disclaimers.join(''), broken),
      });
      return;
    }
    const { chat, refChart, bookNames } = keepIn;
    const said = broken?.isErr ? arrived.text : ensureBookDisclaimer(arrived.text, bookNames);
    // Nothing had arrived yet, and there is no error to show.
    if (!said && !broken?.isErr) return;
    // If the database was switched meanwhile, this id may be another chat.
    if (getStudyChat(chat.id)?.createTime !== chat.createTime) throw new Error('没有这个会话');
    const text = withReason(said, broken);
    saveStudyChatMsg(chat.id, 'assistant', text, refChart ? 1 : 0, broken?.isErr ? 1 : 0);
  } catch (error) {
    console.error('[ai] 页面已不在，它的回答没有存下:', error);
  }
}

function withReason(text: string, broken?: Broken | null): string {
  if (!broken) return text;
  return text ? text + BROKE_OFF + broken.why : broken.why;
}
