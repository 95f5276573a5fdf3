import { GAN_GAN_TABLE } from './ganGanTable';
import { GAN_WUXING, wuXingRelOf } from './ganZhi';
import { STAR_DOOR_TABLE } from './starDoorTable';
import type { JiXiong, KeYingItem, Maybe, WuXingRelation } from './types';

/** 中门 is meant to have no element, and so neither 迫 nor 制 (docs/rules-of-the-craft.md). */
export const MEN_WUXING: ReadonlyMap<string, string> = new Map([
  ['休门', '水'],
  ['生门', '土'],
  ['伤门', '木'],
  ['杜门', '木'],
  ['景门', '火'],
  ['死门', '土'],
  ['惊门', '金'],
  ['开门', '金'],
]);

export const STAR_WUXING: ReadonlyMap<string, string> = new Map([
  ['天蓬', '水'],
  ['天芮', '土'],
  ['天冲', '木'],
  ['天辅', '木'],
  ['天禽', '土'],
  ['天心', '金'],
  ['天柱', '金'],
  ['天任', '土'],
  ['天英', '火'],
]);

const JOINED_STARS: readonly string[] = ['天芮天禽', '天禽天芮'];

/** 天禽 counts as 天芮, whichever way the plate writes the two. */
export function normalizeStarKeyForWuXing(name: string): string {
  return name === '天禽' || JOINED_STARS.includes(name) ? '天芮' : name;
}

const VERDICT_OF_GRADE: ReadonlyMap<string, JiXiong> = new Map([
  ['大吉', 'ji'],
  ['吉', 'ji'],
  ['小吉', 'ji'],
  ['小凶', 'xiong'],
  ['凶', 'xiong'],
  ['大凶', 'xiong'],
]);

/** 中 and unknown grades count as neither good nor bad. */
export function gradeToJiXiong(gradeText: string): JiXiong {
  return VERDICT_OF_GRADE.get(gradeText.trim()) ?? 'ping';
}

const GAN_GAN_INDEX = new Map(
  GAN_GAN_TABLE.map(([key, name, gradeText, text]): [string, KeYingItem] => [
    key,
    {
      kind: 'GAN_GAN',
      key,
      name,
      jiXiong: gradeToJiXiong(gradeText),
      gradeText,
      text,
      source: 'UNVERIFIED',
    },
  ]),
);

const STAR_DOOR_INDEX = new Map(
  STAR_DOOR_TABLE.map(([xing, men, name, gradeText]): [string, KeYingItem] => [
    xing + men,
    {
      kind: 'STAR_DOOR',
      key: xing + men,
      name,
      jiXiong: gradeToJiXiong(gradeText),
      gradeText,
      text: name,
      source: 'UNVERIFIED',
    },
  ]),
);

/** 十干克应: the heaven stem over the earth stem. */
export function ganGanKeYingOf(
  tianGan: Maybe<string>,
  diGan: Maybe<string>,
): KeYingItem | undefined {
  return tianGan && diGan ? GAN_GAN_INDEX.get(tianGan + diGan) : undefined;
}

/** 星门克应. Two stars in one palace (天芮天禽) have the entry of 天芮; 天禽 alone has its own. */
export function starDoorKeYingOf(xing: Maybe<string>, men: Maybe<string>): KeYingItem | undefined {
  if (!xing || !men) return undefined;
  return STAR_DOOR_INDEX.get((JOINED_STARS.includes(xing) ? '天芮' : xing) + men);
}

export function derivedJiXiongOf(rel: WuXingRelation): JiXiong {
  if (rel === 'same') return 'ping';
  return rel === 'sheng' || rel === 'beiSheng' ? 'ji' : 'xiong';
}

export function relTextOf(
  aLabel: string,
  aWx: string,
  bLabel: string,
  bWx: string,
  rel: WuXingRelation,
): string {
  const a = `${aLabel}（${aWx}）`;
  const b = `${bLabel}（${bWx}）`;
  switch (rel) {
    case 'sheng':
      return `${a}生${b}：顺，事可借力`;
    case 'beiSheng':
      return `${b}生${a}：得助`;
    case 'ke':
      return `${a}克${b}：${aLabel}压制${bLabel}，受阻`;
    case 'beiKe':
      return `${b}克${a}：${aLabel}被${bLabel}所制`;
    case 'same':
      return `${aLabel}与${bLabel}同属${aWx}：比和`;
  }
}

/** No table covers a stem with a door or a star, so this text follows from their elements. */
export function derivedGanPairKeYing(
  kind: 'GAN_DOOR' | 'GAN_STAR',
  tianGan: Maybe<string>,
  other: Maybe<string>,
): KeYingItem | undefined {
  if (!tianGan || !other) return undefined;
  const ganWx = GAN_WUXING.get(tianGan);
  const otherWx =
    kind === 'GAN_DOOR' ? MEN_WUXING.get(other) : STAR_WUXING.get(normalizeStarKeyForWuXing(other));
  const rel = wuXingRelOf(ganWx, otherWx);
  if (!ganWx || !otherWx || !rel) return undefined;
  return {
    kind,
    key: tianGan + other,
    name: '',
    jiXiong: derivedJiXiongOf(rel),
    gradeText: '',
    text: relTextOf(`天盘${tianGan}`, ganWx, other, otherWx, rel),
    source: 'DERIVED',
  };
}
