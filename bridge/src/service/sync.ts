import type { NoteSyncCounts } from '../records/sync';
import { serviceCall } from './declare';

/** A person as the service keeps it. Dates are YYYY-MM-DD HH:MM. */
export interface FateDocVo {
  userId?: string;
  /** The service's id for the person. */
  fateCode?: string;
  fateName?: string | null;
  gender?: number | null;
  /** 1 for a birth in the lunar calendar. */
  dateType?: number | null;
  leapMonth?: boolean | null;
  starMarking?: boolean;
  solarDate?: string | null;
  lunarDate?: string | null;
  eightChar?: string | null;
  remark?: string | null;
}

export interface FateGroup {
  groupName?: string | null;
  fateDocList?: FateDocVo[] | null;
}

export interface NoteSyncItem {
  noteUid: string;
  /** Identifies the chart on every device. */
  chartKey: string;
  chartName: string;
  note: string;
  deleted: boolean;
  /** In milliseconds. Of two versions the later one wins. */
  noteTime: number;
}

export interface NoteSyncReply extends Partial<NoteSyncCounts> {
  /** Notes of which the service has a newer version than this computer; absent from a dry run. */
  merged?: NoteSyncItem[];
}

export const sync = {
  pushPersons: serviceCall<{ fateGroupList: FateGroup[] }, unknown>(
    'POST /user/doc/fate/batchImportUserFate',
  ),
  pullPersons: serviceCall<
    { pageNumber: number; pageSize: number },
    { fateGroupList?: FateGroup[] | null }
  >('POST /user/doc/fate/queryUserFateList'),
  notes: serviceCall<{ notes: NoteSyncItem[]; dryRun: boolean }, NoteSyncReply>(
    'POST /user/note/sync',
  ),
};
