import type { AssetProduct, AssetType } from '@vondrel/bridge';

/** How a kind is called, what it is counted in, and what its tab says. */
export const KINDS: Record<AssetType, { label: string; unit: string; menu: string }> = {
  BOOK: { label: '书籍', unit: '本', menu: '书籍' },
  ENTRY: { label: '词条', unit: '条', menu: 'AI注入' },
  SKILL: { label: '技能', unit: '项', menu: '技能' },
};

/** The category of rows that have none; the service knows it. */
const CATEGORY_OTHER = 'OTHER';
const CATEGORY_OTHER_DESC = '其他';

export function categoryLabel({ category, categoryDesc }: AssetProduct): string {
  const code = category?.trim() || CATEGORY_OTHER;
  return categoryDesc?.trim() || (code === CATEGORY_OTHER ? CATEGORY_OTHER_DESC : code);
}
