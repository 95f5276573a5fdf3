import { DizhiCollection, StarStatusTable } from '@vondrel/engine';
import type { MiaoWangBranch, MiaoWangInput, MiaoWangRow } from '@vondrel/bridge';
import { STAR_CATALOG } from './starCatalog';
import type { MiaoWangMap } from './types';

/** Branch code (`ZI` … `HAI`) to status. */
type BranchStatuses = Readonly<Record<string, string>>;

/** The twelve columns of the brightness table. */
export const DIZHI_COLS = DizhiCollection.dizhiList.map(({ code, name }) => ({ code, name }));

const CODE_OF_NAME: ReadonlyMap<string, string> = new Map(
  DIZHI_COLS.map(({ code, name }) => [name, code]),
);

/** The possible values of a cell. The empty text shows no brightness. */
export const MIAO_WANG_STATUSES = ['', '庙', '旺', '得', '利', '平', '闲', '不', '陷'] as const;

const column = (code: string): MiaoWangBranch => code.toLowerCase() as MiaoWangBranch;

/** The engine's own brightness of a star in a branch. */
export function defaultStatusOf(starCode: string, branchCode: string): string {
  return StarStatusTable.getTable().getStarStatus({ code: starCode }, { code: branchCode });
}

/** The engine's own brightness of a star in all twelve branches. */
export function defaultStatuses(starCode: string): BranchStatuses {
  return Object.fromEntries(DIZHI_COLS.map(({ code }) => [code, defaultStatusOf(starCode, code)]));
}

export function rowsToMap(rows: readonly (MiaoWangRow | MiaoWangInput)[]): MiaoWangMap {
  const hasPrefix = (row: { starCode: string }) => row.starCode.startsWith('S_');
  // Old rows may lack the code or its prefix. A row with the prefix takes precedence.
  const named = rows.filter((row) => row.starCode);
  return Object.fromEntries(
    [...named.filter((row) => !hasPrefix(row)), ...named.filter(hasPrefix)].map((row) => [
      hasPrefix(row) ? row.starCode : `S_${row.starCode}`,
      Object.fromEntries(DIZHI_COLS.map(({ code }) => [code, row[column(code)] ?? ''])),
    ]),
  );
}

export function mapToRow(starCode: string, statuses: BranchStatuses): MiaoWangInput {
  const columns = DIZHI_COLS.map(({ code }) => [column(code), statuses[code] ?? '']);
  return { starCode, ...(Object.fromEntries(columns) as Record<MiaoWangBranch, string>) };
}

let loading: Promise<MiaoWangMap> | null = null;

/** The stored brightness table. Calls that come while it is loading share the result. */
export function reloadMiaoWang(): Promise<MiaoWangMap> {
  loading ??= doLoad().finally(() => {
    loading = null;
  });
  return loading;
}

/** An empty table is filled with the engine's values first. */
async function doLoad(): Promise<MiaoWangMap> {
  const stored = await desk.db.getMiaoWangTable();
  if (stored.length > 0) return rowsToMap(stored);
  await resetMiaoWang();
  return defaultMap();
}

const defaultMap = (): MiaoWangMap =>
  Object.fromEntries(STAR_CATALOG.map(({ code }) => [code, defaultStatuses(code)]));

/**
 * Stores these stars, all or none. Charts use the new values once the app state has loaded the
 * table again.
 */
export async function saveMiaoWang(map: MiaoWangMap): Promise<void> {
  const rows = Object.entries(map).map(([code, statuses]) => mapToRow(code, statuses));
  await desk.db.upsertMiaoWangRows(rows);
}

/** The engine's brightness for every star of the catalogue. */
export const resetMiaoWang = (): Promise<void> => saveMiaoWang(defaultMap());

/** The user's brightness of a star in a branch (by name); null when there is none. */
export function statusFor(map: MiaoWangMap, starCode: string, branchName: string): string | null {
  const code = CODE_OF_NAME.get(branchName);
  return code === undefined ? null : (map[starCode]?.[code] ?? null);
}
