/**
 * Chooses the instruction that keeps the model to one system of reading charts, by a lower-cased
 * lookup with a general profile for unknown or missing types.
 */
export interface SystemProfile {
  name: string;
  /** How the model is to reason, and what it must not mix in. */
  rule: string;
}

const BAZI: SystemProfile = {
  name: '八字（四柱）',
  rule: '本次按八字（四柱）体系作答：以年/月/日/时四柱干支、日主与月令、十神（比劫/食伤/财/官杀/印）、五行旺衰与生克制化、刑冲合害、大运流年为分析骨架。**不要混用紫微斗数术语**（宫位/星曜/四化/大限等），也不要要求用户提供紫微盘。',
};

const PROFILES: Record<string, SystemProfile> = {
  bazi: BAZI,
  char8: BAZI,
  hepan: {
    name: '双人合盘',
    rule: '本次按双人合盘（对比）口径作答，逐盘给出依据再讲合参结论。',
  },
  ziwei: {
    name: '紫微斗数',
    rule: '本次按紫微斗数体系作答：以十二宫、星曜庙旺、生年/自化四化、三方四正、大限流年为分析骨架，不要混用八字（四柱/十神/旺衰）口径。',
  },
};

const ANY_SYSTEM: SystemProfile = {
  name: '传统命理',
  rule: '本次按用户给出的命盘数据作答，不要臆造未提供的盘面信息。',
};

export function systemProfile(systemType: string | undefined): SystemProfile {
  const key = String(systemType ?? '').toLowerCase();
  // An own-key check, because a plain lookup of 'constructor' would find the one inherited from
  // Object.prototype.
  return Object.hasOwn(PROFILES, key) ? PROFILES[key]! : ANY_SYSTEM;
}
