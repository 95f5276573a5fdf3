import type { AssetProduct } from '@vondrel/bridge';
import type { AssetRow } from './studyAssetGroup';

export interface OfficialSkill extends AssetRow {
  /** How many charts it needs; 0 when it needs none. */
  minCharts: number;
}

type SkillProduct = Partial<
  Pick<AssetProduct, 'assetId' | 'name' | 'minCharts' | 'category' | 'categoryDesc'>
>;

/** One row for each skill of the catalogue; what its first row lacks comes from later ones. */
export function officialSkills(products: readonly SkillProduct[]): OfficialSkill[] {
  const skills = new Map<string, OfficialSkill>();
  for (const { assetId, name, minCharts, category, categoryDesc } of products) {
    if (!assetId) continue;
    const known = skills.get(assetId);
    skills.set(assetId, {
      assetId,
      name: known?.name || name || assetId,
      minCharts: known?.minCharts || minCharts || 0,
      category: known?.category || category,
      categoryDesc: known?.categoryDesc || categoryDesc,
    });
  }
  return [...skills.values()];
}
