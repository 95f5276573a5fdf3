import { warn } from './warn';

/*
 * The possible values of the rules, each list with the default first. The types are derived from
 * them.
 */
export const QIMEN_JIA = ['SHI'] as const;
export const QIMEN_DISHES = ['ZHUANPAN', 'FEIPAN'] as const;
export const QIMEN_JU_METHODS = ['CHAIBU', 'MAOSHAN', 'JUNFEN', 'ZHIRUN', 'HUANJU'] as const;
export const QIMEN_AN_GAN_METHODS = ['MEN_DI_PAN', 'FEI_GONG', 'GONG_FROM8', 'NONE'] as const;
export const QIMEN_GOD_STYLES = ['yin_yang_split', 'gouchen_zhuque', 'baihu_xuanwu'] as const;
export const QIMEN_TIAN_QIN = ['with_rui', 'qin_rui_in_kun', 'qin_only'] as const;
export const QIMEN_CENTER_GONG = ['kun2', 'gen8', 'yin_yang', 'none'] as const;
export const QIMEN_RUN_ANCHORS = ['MANGZHONG_DAXUE', 'ANY_JIEQI'] as const;
export const QIMEN_PALACE_TABS = ['relation', 'keYing', 'gongCi', 'numbers'] as const;
export const QIMEN_PALACE_TAB_DEFAULT = 'relation';
/** 驿马 (from the hour), 天马 (from the month), 丁马, 年马, 日马. */
export const MA_STAR_TOKENS = ['yi', 'tian', 'ding', 'year', 'day'] as const;
/** The pillars whose 旬空 may count. */
export const KONG_TOKENS = ['year', 'month', 'day', 'hour'] as const;

export type JuMethod = (typeof QIMEN_JU_METHODS)[number];
export type QimenPalaceTab = (typeof QIMEN_PALACE_TABS)[number];

/** FUTOU was the name of 换局 before 1.0.0; saved configurations may still hold it. */
const JU_METHOD_LABELS: Record<JuMethod | 'FUTOU', string> = {
  CHAIBU: '拆补',
  MAOSHAN: '茅山',
  JUNFEN: '均分',
  ZHIRUN: '置闰',
  HUANJU: '换局',
  FUTOU: '换局',
};
export const QIMEN_JU_METHOD_LABELS: ReadonlyMap<string, string> = new Map(
  Object.entries(JU_METHOD_LABELS),
);

export const QIMEN_DISH_LABELS: ReadonlyMap<string, string> = new Map([
  ['ZHUANPAN', '转盘'],
  ['FEIPAN', '飞盘'],
  ['FEIZHUAN_MIX', '飞转混合盘'],
]);

/** The choices of the settings page. */
const JU_TEXTS: Record<Lowercase<JuMethod>, string> = {
  chaibu: '拆补法（默认）',
  maoshan: '茅山',
  junfen: '均分法',
  zhirun: '置闰法',
  huanju: '换局',
};
export const QIMEN_JU_SELECT = Object.entries(JU_TEXTS).map(([value, text]) => ({ text, value }));

/** Spellings under which settings were stored, by the value that they stand for. */
const SPELLINGS: Readonly<Record<string, readonly string[]>> = {
  SHI: ['shijia', '时家奇门'],
  RI: ['rijia'],
  YUE: ['yuejia'],
  NIAN: ['nianjia'],
  KE: ['kejia'],
  ZHUANPAN: ['zhuanpan', '转盘'],
  FEIPAN: ['feipan', '飞盘'],
  HUNHE: ['hunhepan', 'hunhe'],
  CHAIBU: ['chaibu', '拆补法'],
  MAOSHAN: ['maoshan', '茅山'],
  JUNFEN: ['junfen', '均分法'],
  ZHIRUN: ['zhirun', '置闰法'],
  HUANJU: ['huanju', 'futou', 'FUTOU', '符头', '符头法', '换局', '換局', '换局法', '換局法'],
  MEN_DI_PAN: ['men_dipan', '八门对应的地盘'],
  FEI_GONG: ['feigong', '飞宫法'],
  GONG_FROM8: ['gong_from8'],
  NONE: ['none'],
  ANY_JIEQI: ['anyjieqi'],
  MANGZHONG_DAXUE: ['mangzhong_daxue'],
  yin_yang_split: ['阳勾陈朱雀/阴白虎玄武'],
  baihu_xuanwu: ['恒白虎玄武'],
  with_rui: ['随天芮'],
  qin_rui_in_kun: ['坤宫写禽芮'],
  qin_only: ['只出禽'],
};

export const SETTING_ALIASES: ReadonlyMap<string, string> = new Map(
  Object.entries(SPELLINGS).flatMap(([value, spellings]) =>
    spellings.map((spelling): [string, string] => [spelling, value]),
  ),
);

function sameWord<T extends string>(text: string, allowed: readonly T[]): T | undefined {
  return allowed.find((value) => value.toLowerCase() === text.toLowerCase());
}

function aliasOf<T extends string>(text: string, allowed: readonly T[]): T | undefined {
  const value = SETTING_ALIASES.get(text.toLowerCase()) ?? SETTING_ALIASES.get(text);
  return allowed.find((member) => member === value);
}

/** The allowed value that a stored text stands for, in any of its spellings. */
export function resolveQimenEnum<T extends string>(
  raw: string | undefined,
  allowed: readonly T[],
  def: T,
): T {
  const text = raw?.trim() ?? '';
  return aliasOf(text, allowed) ?? sameWord(text, allowed) ?? def;
}

/**
 * The method as the settings page writes it. An unknown text is returned as it is, so that the page
 * can show it.
 */
export function canonicalJuSettingValue(raw: string | undefined): string {
  const text = raw?.trim() ?? '';
  if (!text) return 'chaibu';
  const method = sameWord(text, QIMEN_JU_METHODS) ?? aliasOf(text, QIMEN_JU_METHODS);
  return method?.toLowerCase() ?? text;
}

export function juMethodLabel(method: string | undefined): string {
  const text = method?.trim() ?? '';
  return QIMEN_JU_METHOD_LABELS.get(text.toUpperCase()) ?? (text || '—');
}

export function dishLabel(dish: string | undefined, yinPan?: boolean): string {
  if (yinPan === true) return '阴盘';
  const token = dish?.trim().toUpperCase() ?? '';
  return QIMEN_DISH_LABELS.get(token) ?? (token || '—');
}

const folded = (text: string): string => text.toLowerCase().replaceAll(/[\s_-]/g, '');

const PALACE_TAB_ALIASES: ReadonlyMap<string, QimenPalaceTab> = new Map([
  ['关系图', 'relation'],
  ['關係圖', 'relation'],
  ['keying', 'keYing'],
  ['克应', 'keYing'],
  ['克應', 'keYing'],
  ['gongci', 'gongCi'],
  ['宫辞', 'gongCi'],
  ['宮辭', 'gongCi'],
  ['number', 'numbers'],
  ['shuzi', 'numbers'],
  ['数字', 'numbers'],
  ['數字', 'numbers'],
]);

export function resolvePalaceTab(raw: string | undefined): QimenPalaceTab | undefined {
  const text = folded(raw ?? '');
  return sameWord(text, QIMEN_PALACE_TABS) ?? PALACE_TAB_ALIASES.get(text);
}

const warnedPalaceTabValues = new Set<string>();

/**
 * `passthrough` returns a text that names no tab as it is, so that the settings page can show it.
 */
export function canonicalPalaceTabValue(
  raw: string | undefined,
  unknownMode: 'fallback' | 'passthrough' = 'fallback',
): string {
  const text = raw?.trim() ?? '';
  const tab = resolvePalaceTab(text);
  if (tab || !text) return tab ?? QIMEN_PALACE_TAB_DEFAULT;
  if (unknownMode === 'passthrough') return text;
  if (!warnedPalaceTabValues.has(text)) {
    warnedPalaceTabValues.add(text);
    warn(
      `[qimen] qimen.palace.tab 的值认不出：「${text}」⇒ 宫位详情回退到「关系图」；请在 设置 → 奇门 → 宫位默认页签 重新选一次（可选：relation / keYing / gongCi / numbers）`,
    );
  }
  return QIMEN_PALACE_TAB_DEFAULT;
}
