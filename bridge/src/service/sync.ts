import {
  type Formed,
  anything,
  flag,
  ifGiven,
  key,
  list,
  number,
  optional,
  record,
  rows,
  text,
  words,
} from '../forms';
import { serviceCall } from './declare';

/** A person as the service keeps it. Dates are YYYY-MM-DD HH:MM. */
export type FateDocVo = Formed<typeof fateDoc>;

const fateDoc = record({
  userId: optional(text),
  /** The service's id for the person. */
  fateCode: optional(text),
  fateName: optional(text),
  gender: optional(number),
  /** 1 for a birth in the lunar calendar. */
  dateType: ifGiven(number),
  leapMonth: ifGiven(flag),
  starMarking: optional(flag),
  solarDate: optional(text),
  lunarDate: optional(text),
  eightChar: optional(text),
  remark: optional(text),
});

export type FateGroup = Formed<typeof fateGroup>;

const fateGroup = record({
  groupName: optional(text),
  fateDocList: ifGiven(list(fateDoc)),
});

export type NoteSyncItem = Formed<typeof noteSyncItem>;

const noteSyncItem = record({
  noteUid: key,
  /** Identifies the chart on every device. */
  chartKey: words,
  chartName: words,
  note: ifGiven(text, ''),
  deleted: ifGiven(flag, false),
  /** In milliseconds. Of two versions the later one wins. */
  noteTime: optional(number, 0),
});

export type NoteSyncReply = Formed<typeof noteSyncReply>;

const noteSyncReply = record({
  /** These four are `NoteSyncCounts`. */
  uploaded: optional(number),
  downloaded: optional(number),
  overwritten: optional(number),
  skipped: optional(number),
  /** Notes of which the service has a newer version than this computer; absent from a dry run. */
  merged: ifGiven(rows(noteSyncItem)),
});

export const sync = {
  pushPersons: serviceCall<{ fateGroupList: FateGroup[] }>(
    'POST /user/doc/fate/batchImportUserFate',
  ).answers(anything),
  pullPersons: serviceCall<{ pageNumber: number; pageSize: number }>(
    'POST /user/doc/fate/queryUserFateList',
  ).answers(record({ fateGroupList: list(fateGroup) })),
  /**
   * Before a sync the user is told how many notes will be overwritten, so the service has to know
   * whether a computer that sends a later version has ever had the stored one. Only a version that
   * the computer itself has sent since its sign-in counts, in a dry run too: the answer that brought
   * the version may have got lost, or the user has edited the note meanwhile. Any other stored text
   * counts as overwritten. Therefore the application sends back, in a dry run, the stored versions
   * that it has had, before it sends later ones. To somebody who sends no notes the service returns
   * all that the account has.
   */
  notes: serviceCall<{ notes: NoteSyncItem[]; dryRun: boolean }>('POST /user/note/sync').answers(
    noteSyncReply,
  ),
};
