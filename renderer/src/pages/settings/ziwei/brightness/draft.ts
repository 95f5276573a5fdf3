import { isRecord } from '@vondrel/bridge';
import { defaultStatusOf } from '../../../../charts/ziwei/miaowang';
import type { MiaoWangMap } from '../../../../charts/ziwei/types';
import { keepText, keptText } from '../../../../lib/kept';

/**
 * Unsaved changes of the brightness table. They are kept when the page or the application closes.
 */

const MIAO_WANG_DRAFT_KEY = 'vdl.miaoWangDraft';
const MIAO_WANG_DRAFT_VERSION = 1;
const MIAO_WANG_DRAFT_TTL_MS = 14 * 24 * 3_600_000;

interface StoredDraft {
  v: typeof MIAO_WANG_DRAFT_VERSION;
  /** The signature of the table on which the draft is based. */
  baseSig: string;
  draft: MiaoWangMap;
  savedAt?: number;
}

/** Gives the same text for tables with the same cells, in any order. */
export function miaoWangSignature(map: MiaoWangMap): string {
  const sorted = Object.keys(map)
    .sort()
    .map((star) => [star, Object.entries(map[star] ?? {}).sort(([a], [b]) => (a < b ? -1 : 1))]);
  return JSON.stringify(sorted);
}

/** What a chart shows: a star without a row has the engine's brightness, an empty cell has none. */
export const statusIn = (map: MiaoWangMap, star: string, branch: string): string =>
  map[star]?.[branch] ?? defaultStatusOf(star, branch);

export function isMiaoWangDraftDirty(committed: MiaoWangMap, draft: MiaoWangMap): boolean {
  return Object.entries(draft).some(
    ([star, row]) =>
      row !== committed[star] &&
      Object.keys(row).some(
        (branch) => statusIn(draft, star, branch) !== statusIn(committed, star, branch),
      ),
  );
}

/** The stored draft if it is recent and based on this table, else the table itself. */
export function initMiaoWangDraft(
  committed: MiaoWangMap,
  now = Date.now(),
): { draft: MiaoWangMap; recovered: boolean } {
  const stored = readMiaoWangDraft();
  const isGood =
    stored?.baseSig === miaoWangSignature(committed) &&
    now - (stored.savedAt ?? now) <= MIAO_WANG_DRAFT_TTL_MS;
  return isGood ? { draft: stored.draft, recovered: true } : { draft: committed, recovered: false };
}

export function writeMiaoWangDraft(baseSig: string, draft: MiaoWangMap): void {
  const stored: StoredDraft = { v: MIAO_WANG_DRAFT_VERSION, baseSig, draft, savedAt: Date.now() };
  keepText(MIAO_WANG_DRAFT_KEY, JSON.stringify(stored));
}

export const clearMiaoWangDraft = (): void => keepText(MIAO_WANG_DRAFT_KEY, null);

function readMiaoWangDraft(): StoredDraft | null {
  try {
    const stored = JSON.parse(keptText(MIAO_WANG_DRAFT_KEY) ?? 'null') as StoredDraft | null;
    const isWhole = stored?.v === MIAO_WANG_DRAFT_VERSION && isBrightnessMap(stored.draft);
    return isWhole ? stored : null;
  } catch {
    return null;
  }
}

const isBrightnessMap = (value: unknown): value is MiaoWangMap =>
  isRecord(value) &&
  Object.values(value).every(
    (row) => isRecord(row) && Object.values(row).every((status) => typeof status === 'string'),
  );
