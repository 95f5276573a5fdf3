/**
 * Turns three space-separated strings into one flat list of search terms, weighted 8, 6 and 5 in
 * that order.
 */
const list = (words: string) => words.split(' ');

/**
 * Exactly one space between terms: two in a row would add an empty term.
 */
const PALACE_TERMS = list(
  '命宫 兄弟 夫妻 子女 财帛 疾厄 迁移 交友 奴仆 官禄 事业 田宅 福德 父母 身宫 来因 三方 四正 对宫 本宫 大限 流年 小限',
);
const STAR_TERMS = list(
  '紫微 天机 太阳 武曲 天同 廉贞 天府 太阴 贪狼 巨门 天相 天梁 七杀 破军 文昌 文曲 左辅 右弼 天魁 天钺 禄存 天马 擎羊 陀罗 火星 铃星 地空 地劫 红鸾 天喜 天姚 咸池 孤辰 寡宿 天刑 天巫 三台 八座 恩光 天贵 龙凤 台辅 封诰 天才 天寿 天官 天福 天哭 天虚 蜚廉 破碎 华盖 解神 阴煞 劫煞 大耗 化禄 化权 化科 化忌 自化 生年四化 命宫四化',
);
const TERM_TERMS = list(
  '格局 庙旺 落陷 得地 五行局 纳音 天干 地支 干支 阴男 阳男 阴女 阳女 太岁 斗君 命主 身主 大运 四化 飞星 三合 夹宫 空宫 借星 双星 同宫',
);

/** Terms that tell what a question is about, and their weights in the search. */
export const ALL_TERMS: readonly (readonly [term: string, weight: number])[] = [
  ...PALACE_TERMS.map((term) => [term, 8] as const),
  ...STAR_TERMS.map((term) => [term, 6] as const),
  ...TERM_TERMS.map((term) => [term, 5] as const),
];
