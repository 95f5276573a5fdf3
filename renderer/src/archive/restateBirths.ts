import type { BirthRow } from '@vondrel/bridge';
import { CHART_SETTINGS } from '@vondrel/engine';
import type { AppState } from '../app';
import { readSetting, type SettingKey } from '../settings/table';
import type { Settings } from '../settings/types';
import { statedBirth } from './birthRecord';

const RULES = Object.values(CHART_SETTINGS).filter(({ changes }) => changes === 'births');

/** The rules that pillars, 命宫 and 紫微 depend on, as one text. */
export const birthRules = (settings: Settings): string =>
  RULES.map(({ key }) => readSetting(settings, key)).join();

/** The page answers in between, after this many milliseconds of work. */
const SLICE_MS = 8;
const STORED_AT_ONCE = 500;

export interface ArchiveAccess {
  read: () => Pick<AppState, 'settings'>;
  setSettingValue: (key: SettingKey, value: string) => void;
}

/**
 * Works out what the lists of the archive say of births: for those that lack it, and for all when
 * the rules have changed. The rules are noted once everything is stored, so work that was cut short
 * is done at the next start. Persons without a birth date are left as they are.
 */
export async function restateBirths({ read, setSettingValue }: ArchiveAccess): Promise<void> {
  // As the archive has them: when another one was opened, this window still knows those of the former.
  const [settings, { path }] = await Promise.all([desk.db.getAllSettings(), desk.db.getDataPath()]);
  const rules = birthRules(settings);
  const isEvery = readSetting(settings, 'archive.birthRules') !== rules;
  const births: BirthRow[] = [];
  /** With other rules, or in another archive, everything begins anew. */
  const isOutdated = async () =>
    birthRules(read().settings) !== rules || (await desk.db.getDataPath()).path !== path;
  let since = performance.now();
  for (let after = 0; ;) {
    const rows = await desk.db.listBirths(after, !isEvery);
    const last = rows.at(-1);
    if (!last) break;
    after = last.id;
    for (const row of rows) {
      const birth = statedBirth(row, settings);
      if (birth && !sameLists(birth, row)) births.push(birth);
      if (performance.now() - since < SLICE_MS) continue;
      await new Promise((resolve) => setTimeout(resolve));
      since = performance.now();
      if (birthRules(read().settings) !== rules) return;
    }
  }
  if (await isOutdated()) return;
  if (isEvery && births.length > 0) setSettingValue('archive.birthRules', '');
  // All in a row: whoever shows the list reads it again once, and not after each piece of the work.
  for (let at = 0; at < births.length; at += STORED_AT_ONCE)
    await desk.db.stateBirths(births.slice(at, at + STORED_AT_ONCE));
  if (isEvery && !(await isOutdated())) setSettingValue('archive.birthRules', rules);
}

const sameLists = (a: BirthRow, b: BirthRow): boolean =>
  a.bazi === b.bazi && a.mingDizhi === b.mingDizhi && a.ziweiDizhi === b.ziweiDizhi;
