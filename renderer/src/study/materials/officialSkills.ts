import type { AssetProduct } from '@vondrel/bridge';
import type { AssetRow } from './studyAssetGroup';

export interface OfficialSkill extends AssetRow {
  /** The number of charts that the skill needs, or 0. */
  minCharts: number;
}

type SkillProduct = Partial<
  Pick<AssetProduct, 'assetId' | 'name' | 'minCharts' | 'category' | 'categoryDesc'>
>;

/**
 * Merges the rows of the catalogue to one for each skill. Fields that the first row lacks come from
 * later ones.
 */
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
