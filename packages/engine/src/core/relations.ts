/* Relations between stems and branches. The order within a pair has no meaning. */

/** 天干五合 */
export const GAN_HE: readonly string[] = ['甲己', '乙庚', '丙辛', '丁壬', '戊癸'];

export const LIU_HE: readonly string[] = ['子丑', '寅亥', '卯戌', '辰酉', '巳申', '午未'];
export const LIU_CHONG: readonly string[] = ['子午', '丑未', '寅申', '卯酉', '辰戌', '巳亥'];
export const LIU_HAI: readonly string[] = ['子未', '丑午', '寅巳', '卯辰', '申亥', '酉戌'];

/** 三合局: the three branches, their element, their horse and their tomb. */
export const ZHI_SAN_HE = [
  { zhis: '申子辰', ju: '水', ma: '寅', mu: '辰' },
  { zhis: '亥卯未', ju: '木', ma: '巳', mu: '未' },
  { zhis: '寅午戌', ju: '火', ma: '申', mu: '戌' },
  { zhis: '巳酉丑', ju: '金', ma: '亥', mu: '丑' },
] as const;

/** Whether two stems or branches stand in one of the pairs. */
export function isPair(pairs: readonly string[], a: string, b: string): boolean {
  return pairs.includes(a + b) || pairs.includes(b + a);
}
