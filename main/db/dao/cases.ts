/*
 * Stores 六爻 and 奇门 cases, lists them, files them under categories and records feedback on them.
 * The exported functions for one kind pass its description to a shared function, which builds the
 * SQL from the table and columns named there. A case holds its category twice, in a column and
 * inside the chart's JSON. `fileCase` writes both when a category changes, and `saveCase` brings
 * the chart of a 奇门 case into line when it is saved.
 */
import {
  CASES_LISTED,
  type LiuYaoCaseBrief,
  type LiuYaoCaseInput,
  type LiuYaoCaseRow,
  type QimenCaseBrief,
  type QimenCaseInput,
  type QimenCaseRow,
} from '@vondrel/bridge';
import { textFinder } from '@vondrel/bridge/chinese';
import type { HandlersOf } from '../../lib/handlersOf';
import { assigned, type ColumnOf, into } from '../columns';
import { getDb } from '../connection';
import { genUid, timeStamp } from '../stamps';
import { deleteNotesOf } from './notes';

/** What differs between 六爻 and 奇门 cases, which are otherwise stored alike. */
interface CaseKind<Input = object> {
  /**
   * Goes into the SQL text as it is, because a table name can't be a bound parameter, so it must
   * never come from input.
   */
  table: CaseTable;
  uidPrefix: string;
  /** The fields that a save may set, with their values in a new case. */
  defaults: Record<Exclude<keyof Input, 'uid'>, Value>;
  /**
   * These must be among the columns that `listCases` selects, because the keyword is compared with
   * the fetched row. `chartJson` isn't fetched there.
   */
  keywordColumns: readonly string[];
}

export type CaseTable = 'user_liuyao_info' | 'user_qimen_info';
type Value = string | number | null;
type Filter = string | null;

const SHARED = {
  title: '',
  question: '',
  description: '',
  category: '',
  askTime: '',
  chartJson: '',
  feedback: '',
};

/**
 * The keys are column names. A key added here enters the list, insert and update statements at
 * once, so the table needs that column too.
 */
const LIUYAO: CaseKind<LiuYaoCaseInput> = {
  table: 'user_liuyao_info',
  uidPrefix: 'ly',
  defaults: {
    ...SHARED,
    guaZhu: '',
    method: '',
    numberRaw: '',
    yaoRaw: '',
    yaoDetail: '',
    benGua: '',
    bianGua: '',
    gong: '',
  },
  keywordColumns: ['title', 'question', 'benGua', 'bianGua', 'description'],
};

const QIMEN: CaseKind<QimenCaseInput> = {
  table: 'user_qimen_info',
  uidPrefix: 'qm',
  defaults: {
    ...SHARED,
    qzhu: '',
    mode: '',
    juMethod: '',
    dun: '',
    juNumber: 0,
    yuan: '',
    jieQi: '',
    siZhu: '',
    xunShou: '',
  },
  keywordColumns: ['title', 'question', 'siZhu', 'description'],
};

/**
 * Leaves out `id`, `uid` and the two time stamps, which the callers add where they need them.
 */
const columnsOf = ({ defaults }: CaseKind) => Object.keys(defaults) as ColumnOf<CaseTable>[];

/** Without a category, lists all cases; an empty one means the uncategorised cases. */
export function listLiuYaoCases(
  keyword?: Filter,
  category?: Filter,
  limit?: number | null,
): LiuYaoCaseBrief[] {
  return listCases(LIUYAO, keyword, category, limit);
}

export function listQimenCases(
  keyword?: Filter,
  category?: Filter,
  limit?: number | null,
): QimenCaseBrief[] {
  return listCases(QIMEN, keyword, category, limit);
}

/**
 * Filters by category in SQL, but by keyword here, row by row. A negative limit lifts the limit
 * either way: SQLite reads it so, and the count in the loop never equals it.
 */
function listCases<Brief>(
  kind: CaseKind,
  keyword?: Filter,
  category?: Filter,
  limit?: number | null,
): Brief[] {
  const { table, keywordColumns } = kind;
  const brief = columnsOf(kind).filter((column) => column !== 'chartJson');
  // A keyword of nothing but spaces becomes empty and filters nothing.
  const word = keyword?.trim();
  const most = limit ?? CASES_LISTED;
  let where = '';
  // Null and undefined both skip the filter. The empty name has to match null as well as '', hence
  // the `ifnull`.
  if (typeof category === 'string')
    where = category === '' ? "where ifnull(category, '') = ?" : 'where category = ?';
  const rows = getDb()
    .prepare<Value[], Brief & Record<string, string | null>>(
      `select id, uid, ${brief.join(', ')}, createTime, updateTime from ${table}
       ${where} order by askTime desc, id desc limit ?`,
    )
    // SQL can't compare simplified with traditional characters.
    .iterate(...(where ? [category ?? ''] : []), word ? -1 : most);
  const holds = textFinder(word ?? '');
  const found: Brief[] = [];
  for (const row of rows) {
    // With a keyword the query itself has no limit, so the loop must stop. If the limit is 2 and
    // rows 1 and 5 match, it ends on reaching row 6 and doesn't fetch the rest.
    if (found.length === most) break;
    if (!word || keywordColumns.some((column) => holds(row[column]))) found.push(row);
  }
  return found;
}

export function getLiuYaoCase(uid: string): LiuYaoCaseRow | undefined {
  return getCase(LIUYAO, uid);
}

export function getQimenCase(uid: string): QimenCaseRow | undefined {
  return getCase(QIMEN, uid);
}

function getCase<Row>({ table }: CaseKind, uid: string): Row | undefined {
  return getDb().prepare<[string], Row>(`select * from ${table} where uid = ?`).get(uid);
}

/** The 六爻 pages write the category into the chart themselves. */
export function saveLiuYaoCase(input: LiuYaoCaseInput): LiuYaoCaseRow {
  return saveCase(LIUYAO, input);
}

export function saveQimenCase(input: QimenCaseInput): QimenCaseRow {
  return saveCase(QIMEN, input);
}

/** A field without a value keeps its stored value. */
function saveCase<Row>(kind: CaseKind, input: LiuYaoCaseInput | QimenCaseInput): Row {
  // Merges the input with the stored row first and writes the whole record afterwards, so the same
  // record serves for the update, the insert and the result.
  const db = getDb();
  const { table } = kind;
  const columns = columnsOf(kind);
  const given = input as Record<string, Value | undefined>;
  const now = timeStamp();
  // An empty uid counts as missing. A given uid that isn't in the table is kept, and the case is
  // inserted under it.
  const uid = input.uid || genUid(kind.uidPrefix);
  const stored = getCase<Record<string, Value>>(kind, uid);
  // A new case without a time of asking gets the present time instead of the empty default.
  const defaults: Record<string, Value> = { ...kind.defaults, askTime: now };
  const record: Record<string, Value> = {
    uid,
    createTime: stored?.['createTime'] ?? now,
    updateTime: now,
  };
  // Null counts as not given, but '' and 0 are values. With a stored title 'A', null leaves 'A'
  // while '' clears it. A column that is null in the stored row gets its default here.
  for (const column of columns) {
    record[column] = given[column] ?? stored?.[column] ?? defaults[column]!;
  }
  // Must follow the merge: a save that gives just a category has to change the stored chart, too.
  // The comparison is by identity, so a copy of `QIMEN` would skip this step.
  if (kind === QIMEN) {
    record['chartJson'] = syncChartJsonCategory(
      record['chartJson'] as string,
      record['category'] as string,
    );
  }
  if (stored) {
    // `createTime` isn't among the changes. The record has it for the result, and the statement
    // ignores names that it doesn't use.
    const changes = assigned([...columns, 'updateTime']);
    db.prepare(`update ${table} set ${changes} where uid = @uid`).run(record);
    return { ...record, id: stored['id'] } as Row;
  }
  const all = into(table, ['uid', ...columns, 'createTime', 'updateTime']);
  const { lastInsertRowid } = db.prepare(`insert ${all}`).run(record);
  // The row id may be typed as a bigint, but the row that callers get has a plain number.
  return { ...record, id: Number(lastInsertRowid) } as Row;
}

export function updateLiuYaoFeedback(uid: string, feedback: string): void {
  updateFeedback(LIUYAO, uid, feedback);
}

function updateQimenFeedback(uid: string, feedback: string): void {
  updateFeedback(QIMEN, uid, feedback);
}

function updateFeedback({ table }: CaseKind, uid: string, feedback: string): void {
  const { changes } = getDb()
    .prepare(`update ${table} set feedback = ?, updateTime = ? where uid = ?`)
    .run(feedback, timeStamp(), uid);
  // Another window may have deleted the case, and then nothing was recorded.
  if (changes === 0) throw new Error('案例不存在（可能已被删除）');
}

function deleteLiuYaoCase(uid: string): void {
  deleteCase(LIUYAO, uid);
}

export function deleteQimenCase(uid: string): void {
  deleteCase(QIMEN, uid);
}

function deleteCase({ table }: CaseKind, uid: string): void {
  const db = getDb();
  // The notes and the case go together or not at all, so a failure can't leave a case stripped of
  // its notes.
  db.transaction(() => {
    deleteNotesOf([uid], timeStamp());
    db.prepare(`delete from ${table} where uid = ?`).run(uid);
  })();
}

/**
 * Changes the category of all its cases, inside the transaction that changes the category itself.
 */
export function cascadeCaseCategory(table: CaseTable, oldName: string, newName: string): void {
  const uids = getDb().prepare<[string], { id: number }>(
    `select id from ${table} where category = ?`,
  );
  // `all` reads the ids completely before the first update, so no query is open on the rows while
  // their category changes.
  for (const { id } of uids.all(oldName)) fileCase(table, 'id', id, newName);
}

export function setLiuYaoCaseCategory(uid: string, name: string): void {
  setCaseCategoryOne('user_liuyao_info', uid, normalizeCaseCategoryName(name));
}

function setQimenCaseCategory(uid: string, name: string): void {
  setCaseCategoryOne('user_qimen_info', uid, normalizeCaseCategoryName(name));
}

/**
 * Makes names that differ only in white space equal: ' 工作  A ' becomes '工作 A'. Anything but a
 * string becomes '', the name of the uncategorised cases.
 */
export function normalizeCaseCategoryName(name: unknown): string {
  return typeof name === 'string' ? name.trim().replace(/\s+/g, ' ') : '';
}

/**
 * Stores the category as given, so callers normalise it first, as the two functions above do.
 */
export function setCaseCategoryOne(table: CaseTable, uid: string, category: string): void {
  fileCase(table, 'uid', uid, category);
}

function fileCase(table: CaseTable, key: 'id' | 'uid', value: Value, category: string): void {
  const db = getDb();
  const found = db
    .prepare<[Value], { chartJson: string | null }>(
      `select chartJson from ${table} where ${key} = ?`,
    )
    .get(value);
  // A missing case is passed over silently, whereas `updateFeedback` throws.
  if (!found) return;
  db.prepare(
    `update ${table} set category = ?, chartJson = ?, updateTime = ? where ${key} = ?`,
  ).run(category, syncChartJsonCategory(found.chartJson, category), timeStamp(), value);
}

/**
 * Writes the category into the stored chart, too. Text that isn't a JSON object stays unchanged.
 */
function syncChartJsonCategory<Json extends string | null>(chartJson: Json, category: string) {
  if (!chartJson) return chartJson;
  let chart: unknown;
  try {
    chart = JSON.parse(chartJson);
  } catch {
    return chartJson;
  }
  // Arrays and null also have the type 'object', and spreading them below would replace the chart
  // with something else.
  if (typeof chart !== 'object' || chart === null || Array.isArray(chart)) return chartJson;
  // Returns the very text if nothing changes, so its spacing survives.
  if ('category' in chart && chart.category === category) return chartJson;
  // For the category '工作', {"a":1} becomes {"a":1,"category":"工作"}.
  return JSON.stringify({ ...chart, category });
}

/** Cases of both kinds by category; the empty name counts the uncategorised ones. */
export function countCases(): { category: string; count: number }[] {
  // `union all` keeps equal names apart until they are counted. With two cases under 'A' in both
  // tables the count is 4; a plain `union` would make it 1.
  return getDb()
    .prepare<[], { category: string; count: number }>(
      `select category, count(*) as count from (
         select ifnull(category, '') as category from user_liuyao_info
         union all
         select ifnull(category, '') from user_qimen_info
       ) group by category`,
    )
    .all();
}

export const liuYaoCaseHandlers: HandlersOf<'liuyao'> = {
  listCases: listLiuYaoCases,
  getCase: getLiuYaoCase,
  saveCase: saveLiuYaoCase,
  deleteCase: deleteLiuYaoCase,
  updateFeedback: updateLiuYaoFeedback,
  setCaseCategory: setLiuYaoCaseCategory,
};

export const qimenCaseHandlers: HandlersOf<'qimen'> = {
  listCases: listQimenCases,
  getCase: getQimenCase,
  saveCase: saveQimenCase,
  deleteCase: deleteQimenCase,
  updateFeedback: updateQimenFeedback,
  setCaseCategory: setQimenCaseCategory,
};
