import type { EntryPack, PackExcerpt, StudyFacts, ThickBlock } from '../../../charts/studyFacts';
import { headOf } from '../../../lib/cutText';

/*
 * What the installed entry packs say about a word of the eight characters. All entries are held in
 * memory, so that the pop-up can show them at once.
 */

export interface CatalogueItem extends EntryPack {
  /** BAZI for packs about 八字. In older catalogues it is empty for all packs. */
  category?: string | null;
}

/** An entry as its pack holds it; any field may be missing. */
export interface PackEntry {
  tags?: readonly unknown[] | null;
  section?: string | null;
  source?: string | null;
  /** The classical wording, and the modern one. */
  originalText?: string | null;
  vernacularText?: string | null;
}

export interface PackReader {
  products: () => Promise<readonly CatalogueItem[]>;
  entries: (assetId: string) => Promise<readonly PackEntry[]>;
}

interface BaziThickState {
  installed: readonly (EntryPack & { entries: readonly PackEntry[] })[];
  pending: readonly EntryPack[];
}

const EMPTY: BaziThickState = { installed: [], pending: [] };
/** 子平真诠 渊海子平 三命通会 滴天髓 穷通宝鉴 */
const BAZI_PACK_ID_RE = /^(zpzq|yhzp|smth|dts|qtbj)_jingyao_/;

let loaded: BaziThickState | null = null;
let loading: Promise<BaziThickState> | null = null;

/** Reads the packs once. `force` reads them again; the old entries stay available until then. */
export function loadBaziThick(reader: PackReader, force = false): Promise<BaziThickState> {
  if (loading) return loading;
  if (loaded && !force) return Promise.resolve(loaded);
  const load = readPacks(reader)
    .catch(() => EMPTY)
    .then((state) => {
      // Drops the result if the user has changed or signed out meanwhile.
      if (loading === load) [loaded, loading] = [state, null];
      return state;
    });
  loading = load;
  return load;
}

export function clearBaziThick(): void {
  loaded = null;
  loading = null;
}

async function readPacks({ products, entries }: PackReader): Promise<BaziThickState> {
  const items = await products();
  const hasCategories = items.some(({ category }) => category);
  const packs = items.filter(({ assetId, category }) =>
    hasCategories ? category === 'BAZI' : BAZI_PACK_ID_RE.test(assetId),
  );
  const installed = [];
  const pending = [];
  for (const { assetId, name } of packs) {
    // One after the other: their files are large.
    const held = await entries(assetId).catch(() => []);
    if (held.length > 0) installed.push({ assetId, name, entries: held });
    else pending.push({ assetId, name });
  }
  return { installed, pending };
}

/** Adds what the packs say about the element, as far as they are loaded. */
export function attachThick(facts: StudyFacts, key: string, limit = 2): StudyFacts {
  const thick = loaded && buildThickBlock(loaded, key, limit);
  return thick ? { ...facts, thick } : facts;
}

function buildThickBlock(state: BaziThickState, key: string, limit: number): ThickBlock | null {
  const entries = matchBaziEntries(state, key, limit);
  const { pending } = state;
  return entries.length > 0 || pending.length > 0 ? { entries, pending } : null;
}

/** The entries that match a word best, in descending order. */
function matchBaziEntries(state: BaziThickState, key: string, limit: number): PackExcerpt[] {
  if (!key) return [];
  const found = state.installed.flatMap(({ name, entries }) =>
    entries.flatMap((entry) => {
      const score = scoreEntry(entry, key);
      return score > 0 ? { book: name, entry, score } : [];
    }),
  );
  const best = Math.max(...found.map(({ score }) => score));
  return found
    .filter(({ score }) => score >= best - 1)
    .sort(
      (a, b) =>
        b.score - a.score ||
        Number(sectionNamesKey(b.entry, key)) - Number(sectionNamesKey(a.entry, key)) ||
        (a.entry.source ?? '').localeCompare(b.entry.source ?? '') ||
        (a.entry.section ?? '').localeCompare(b.entry.section ?? ''),
    )
    .slice(0, limit)
    .map(({ book, entry }) => excerptOf(book, entry, key));
}

/** 6 for an entry on the word itself, 4 to 2 for one that mentions it, else 0. */
function scoreEntry(entry: PackEntry, key: string): number {
  const tags = (entry.tags ?? []).map(String);
  if (sectionNamesKey(entry, key) || tags.some((tag) => tag === key || isWithElement(tag, key))) {
    return 6;
  }
  if (tags.some((tag) => tag.startsWith(key))) return 4;
  if (tags.some((tag) => tag.includes(key))) return 3;
  return entry.section?.includes(key) ? 2 : 0;
}

const sectionNamesKey = ({ section }: PackEntry, key: string): boolean =>
  section?.startsWith(key) ?? false;

/** 甲木 for 甲 */
const isWithElement = (text: string, key: string): boolean =>
  text.startsWith(key) && text.length === key.length + 1 && '木火土金水'.includes(text.slice(-1));

function excerptOf(book: string, entry: PackEntry, key: string): PackExcerpt {
  const original = entry.originalText?.trim() ?? '';
  const source = entry.source?.trim();
  return {
    book,
    topic: entry.section?.trim() || key,
    ...(source && { source }),
    text: [
      headOf(entry.vernacularText?.trim() ?? '', 220),
      original && `〔原文〕${headOf(original, 90)}${original.length > 90 ? '…' : ''}`,
    ]
      .filter(Boolean)
      .join('\n'),
  };
}
