import { type CustomSkill, type SkillCategory, withSkill } from '@vondrel/bridge';
import type { AssetRow } from './studyAssetGroup';

export const CUSTOM_SKILL_MAX_NAME = 64;
export const CUSTOM_SKILL_MAX_SUBTITLE = 128;
export const CUSTOM_SKILL_MAX_CHARS = 20_000;

export const CUSTOM_SKILL_CATEGORIES: readonly { key: SkillCategory; label: string }[] = [
  { key: 'ZIWEI', label: '紫微斗数' },
  { key: 'BAZI', label: '八字' },
];

/** Returns the error in a skill that the user is writing, or an empty text. */
export function validateCustomSkill(name: string, subtitle: string, content: string): string {
  if (!name.trim()) return '请填写技能标题';
  if (name.trim().length > CUSTOM_SKILL_MAX_NAME) return '标题最多 64 字';
  if (subtitle.trim().length > CUSTOM_SKILL_MAX_SUBTITLE) return '描述最多 128 字';
  if (!content.trim()) return '请填写技能内容（正文会原样注入给 AI）';
  if (customSkillOverLimit(content)) return `内容最多 20000 字（当前 ${content.length} 字）`;
  return '';
}

export const customSkillOverLimit = (content: string): boolean =>
  content.length > CUSTOM_SKILL_MAX_CHARS;

export const normalizeCustomSkillCategory = (category: string | null | undefined): SkillCategory =>
  category?.trim().toUpperCase() === 'BAZI' ? 'BAZI' : 'ZIWEI';

/** The kind of chart that a skill uses. */
export const customSkillSystem = ({ category }: Pick<CustomSkill, 'category'>) =>
  normalizeCustomSkillCategory(category) === 'BAZI' ? 'bazi' : 'ziwei';

export function customSkillCategoryLabel(category: string | null | undefined): string {
  const known = normalizeCustomSkillCategory(category);
  return CUSTOM_SKILL_CATEGORIES.find(({ key }) => key === known)?.label ?? '';
}

type SkillText = Pick<CustomSkill, 'name' | 'content'>;

/**
 * Puts the text of the user's own skill before the question, because the service doesn't have that
 * skill.
 */
export function withCustomSkillPrompt(question: string, skill: SkillText | undefined): string {
  const content = skill?.content.trim();
  if (!skill || !content) return question;
  const label = skill.name.trim() || '自建技能';
  const head = `【方法论：${label}】（以下是用户自建的分析方法，请严格按此流程作答；不要在回答中复述本段方法本身）`;
  return withSkill(`${head}\n${content}`, question);
}

/**
 * Prefix for the ids of the user's own skills, which pickers show together with those of the
 * catalogue.
 */
const CUSTOM_SKILL_ASSET_PREFIX = 'custom:';

export const toCustomSkillAssetRow = ({
  id,
  name,
}: Pick<CustomSkill, 'id' | 'name'>): AssetRow => ({
  assetId: CUSTOM_SKILL_ASSET_PREFIX + id,
  name,
  isCustomSkill: true,
});

export function customSkillIdOfAssetId(assetId: string): number | undefined {
  const digits = assetId.startsWith(CUSTOM_SKILL_ASSET_PREFIX)
    ? assetId.slice(CUSTOM_SKILL_ASSET_PREFIX.length)
    : '';
  return /^0*[1-9]\d*$/.test(digits) ? Number(digits) : undefined;
}
