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

/** After this much work, the page gets a chance to handle events. */
const SLICE_MS = 8;
const STORED_AT_ONCE = 500;

export interface ArchiveAccess {
  read: () => Pick<AppState, 'settings'>;
  setSettingValue: (key: SettingKey, value: string) => void;
}

/**
 * Updates the values that the lists of the archive show for births: for persons without these
 * values, or for everybody if the rules have changed. The rules are stored after everything else,
 * so interrupted work is repeated at the next start. Persons without a birth date or hour keep what
 * they have.
 */
export async function restateBirths({ read, setSettingValue }: ArchiveAccess): Promise<void> {
  const settings = await desk.db.getAllSettings();
  const rules = birthRules(settings);
  const isEvery = readSetting(settings, 'archive.birthRules') !== rules;
  const births: BirthRow[] = [];
  /** True if the rules have changed meanwhile. The work then starts again. */
  const isOutdated = () => birthRules(read().settings) !== rules;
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
      if (isOutdated()) return;
    }
  }
  if (isOutdated()) return;
  if (isEvery && births.length > 0) setSettingValue('archive.birthRules', '');
  // Stored without pauses, so that open lists are read again only once.
  for (let at = 0; at < births.length; at += STORED_AT_ONCE)
    await desk.db.stateBirths(births.slice(at, at + STORED_AT_ONCE));
  if (isEvery && !isOutdated()) setSettingValue('archive.birthRules', rules);
}

const sameLists = (a: BirthRow, b: BirthRow): boolean =>
  a.bazi === b.bazi && a.mingDizhi === b.mingDizhi && a.ziweiDizhi === b.ziweiDizhi;
