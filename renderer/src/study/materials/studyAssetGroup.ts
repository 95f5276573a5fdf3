import { textFinder } from '@vondrel/bridge/chinese';

/** A book, an entry pack or a skill in a picker. */
export interface AssetRow {
  assetId: string;
  name: string;
  /** The code of the category in the catalogue, and its name. */
  category?: string | null;
  categoryDesc?: string | null;
  isCustomSkill?: boolean;
}

export interface AssetTab {
  key: string;
  label: string;
  rows: readonly AssetRow[];
}

export const ASSET_TAB_ALL = '__all__';
const ASSET_TAB_OTHER = '__other__';
const ASSET_KNOWN_CATEGORY_CODES = ['ZIWEI', 'BAZI', 'QIMEN', 'LIUYAO', 'DALIUREN'];

/** One tab for all rows, one for each known category among them, and one for the rest. */
export function assetTypeTabs(rows: readonly AssetRow[], otherLabel = '其它'): AssetTab[] {
  const groups = new Map<string, AssetRow[]>();
  for (const row of rows) {
    const key = assetTabKey(row);
    groups.set(key, [...(groups.get(key) ?? []), row]);
  }
  const others = groups.get(ASSET_TAB_OTHER);
  groups.delete(ASSET_TAB_OTHER);
  return [
    { key: ASSET_TAB_ALL, label: '全部', rows },
    ...[...groups].map(([key, own]) => ({
      key,
      label: own[0]?.categoryDesc?.trim() || key,
      rows: own,
    })),
    ...(others ? [{ key: ASSET_TAB_OTHER, label: otherLabel, rows: others }] : []),
  ];
}

function assetTabKey({ category }: AssetRow): string {
  const code = category?.trim() ?? '';
  return ASSET_KNOWN_CATEGORY_CODES.includes(code) ? code : ASSET_TAB_OTHER;
}

export function filterAssetRows(rows: readonly AssetRow[], keyword: string): readonly AssetRow[] {
  const isWanted = textFinder(keyword.trim());
  return rows.filter(({ name }) => isWanted(name));
}
