import type { PackRow } from '@vondrel/bridge';

/** The two parts of the page that show packs. */
export type PackTab = 'books' | 'entries';

/** An item of the catalogue. */
export interface Offered {
  assetId: string;
  name: string;
}

export interface Shelf {
  /** In the order of the store. */
  rows: readonly PackRow[];
  /** False while the content source is out of reach. */
  remoteOk: boolean;
  offered: Readonly<Record<PackTab, readonly Offered[]>>;
}

export const EMPTY_SHELF: Shelf = { rows: [], remoteOk: true, offered: { books: [], entries: [] } };

/**
 * True for packs offered for their entries, and for packs that contain only entries. These stay
 * visible when the catalogue no longer offers them.
 */
export const isEntryPack = ({ offered }: Shelf, { id, book = 0, entries = 0 }: PackRow): boolean =>
  offered.entries.some(({ assetId }) => assetId === id) || (book === 0 && entries > 0);

export const hasEntryPacks = ({ rows, offered }: Shelf): boolean =>
  offered.entries.length > 0 || rows.some(({ entries = 0 }) => entries > 0);

export interface Listed {
  id: string;
  name: string;
  /** Undefined if the catalogue offers it, but no pack exists. */
  row?: PackRow;
}

/**
 * The packs in a tab. If the user opened the entries of a book, it is among the entry packs, too.
 */
export function listed(shelf: Shelf, tab: PackTab, opened?: string): Listed[] {
  const { rows, offered } = shelf;
  const belongs = (row: PackRow) =>
    tab === 'entries'
      ? isEntryPack(shelf, row) || row.id === opened
      : (row.book ?? 0) > 0 && !isEntryPack(shelf, row);
  const others = new Set(offered[tab].map(({ assetId }) => assetId));
  if (tab === 'entries' && opened) others.add(opened);
  for (const { id } of rows) others.delete(id);
  return [
    ...rows.filter(belongs).map((row) => ({ id: row.id, name: nameOfPack(shelf, row.id), row })),
    ...[...others].map((id) => ({ id, name: nameOfPack(shelf, id) })),
  ];
}

/** An older pack has only its id as a name, so the name in the catalogue is used. */
export function nameOfPack({ rows, offered }: Shelf, packId: string): string {
  const own = rows.find(({ id }) => id === packId)?.name;
  if (own && own !== packId) return own;
  const known = [...offered.entries, ...offered.books].find(
    ({ assetId, name }) => assetId === packId && name,
  );
  return known?.name ?? own ?? packId;
}

/** The pack that a tab shows: the chosen one, else the first on this computer. */
export function shownPack(
  items: readonly Listed[],
  chosen: string | undefined,
): string | undefined {
  if (items.some(({ id }) => id === chosen)) return chosen;
  const here = items.find(({ row }) => row && isHere(row));
  return (here ?? items.find(({ row }) => row) ?? items[0])?.id;
}

export const isInstalled = (row: PackRow | undefined) => row?.status === 'installed';

/** True if any version is installed. */
export const isHere = ({ status }: PackRow) => status !== 'available';

export function fmtSize(bytes: number | undefined): string {
  if (bytes === undefined) return '—';
  const MB = 1024 * 1024;
  if (bytes >= MB) return `${(bytes / MB).toFixed(1)} MB`;
  return `${Math.max(1, Math.round(bytes / 1024))} KB`;
}
