import type { AssetProduct, AssetType } from '@vondrel/bridge';

/** The name of each kind, its unit, and the label of its tab. */
export const KINDS: Record<AssetType, { label: string; unit: string; menu: string }> = {
  BOOK: { label: '书籍', unit: '本', menu: '书籍' },
  ENTRY: { label: '词条', unit: '条', menu: 'AI注入' },
  SKILL: { label: '技能', unit: '项', menu: '技能' },
};

/** The service uses this category for rows that have none. */
const CATEGORY_OTHER = 'OTHER';
const CATEGORY_OTHER_DESC = '其他';

export function categoryLabel({ category, categoryDesc }: AssetProduct): string {
  const code = category?.trim() || CATEGORY_OTHER;
  return categoryDesc?.trim() || (code === CATEGORY_OTHER ? CATEGORY_OTHER_DESC : code);
}
