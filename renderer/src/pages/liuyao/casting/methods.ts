/*
 * Supplies the choices and wording for casting a hexagram: the methods, how the reckoned ones
 * work, the line values and the question presets. The line values 6 to 9 are the shared key of
 * three lookup tables, which are combined once, when the module loads, into the labels for
 * choosing a line by hand.
 */
import { type CastMethod, isYinOf, yaoSymbol } from '@vondrel/liuyao';

/**
 * The check by satisfies rejects a key that is no CastMethod, but it does not notice a method that
 * has no entry here.
 */
export const METHODS = [
  { key: 'ONLINE', label: '在线起卦' },
  { key: 'MANUAL', label: '手动排盘' },
  { key: 'NUMBER_1', label: '单数起卦' },
  { key: 'NUMBER_2', label: '双数起卦' },
  { key: 'TIME', label: '时间起卦' },
] as const satisfies { key: CastMethod; label: string }[];

/** 起卦原理 of the methods that reckon. */
export const PRINCIPLE: Partial<Record<CastMethod, readonly string[]>> = {
  TIME: [
    '1.（年支数 + 月数 + 日数）÷ 8，得余数，取为上卦；',
    '2.（年支数 + 月数 + 日数 + 时支数）÷ 8，得余数，取为下卦；',
    '3.（年支数 + 月数 + 日数 + 时支数）÷ 6，得余数，取为动爻。',
  ],
  NUMBER_1: [
    '1. 前半段数字之和 ÷ 8，余数取上卦；',
    '2. 后半段数字之和 ÷ 8，余数取下卦；',
    '3. 全数之和 ÷ 6，余数取动爻。',
  ],
  NUMBER_2: [
    '1. 上卦数字 ÷ 8，余数取上卦；',
    '2. 下卦数字 ÷ 8，余数取下卦；',
    '3. 上卦数字与下卦数字之和 ÷ 6，余数取动爻（可勾选叠加时辰数）。',
  ],
};

export const YAO_VALUE_DESC: Readonly<Record<number, string>> = {
  6: '老阴',
  7: '少阳',
  8: '少阴',
  9: '老阳',
};

/**
 * Only 6 and 9 move, so a lookup of 7 or 8 gives undefined.
 */
export const MOVING_MARK: Readonly<Record<number, string>> = { 6: '×', 9: '○' };

const COINS: Readonly<Record<number, string>> = {
  7: '(1背2字)',
  8: '(2背1字)',
  9: '(3背0字)',
  6: '(0背3字)',
};

/** What a line can be when it is chosen by hand. */
export const YAO_OPTIONS = [7, 8, 9, 6].map((value) => {
  const mark = MOVING_MARK[value];
  // For 9 the mark is ○, so the label reads 老阳, the symbol with ○动, then (3背0字). For 7 nothing
  // follows the symbol.
  const line = yaoSymbol(isYinOf(value)) + (mark ? ` ${mark}动` : '');
  return { value, label: `${YAO_VALUE_DESC[value]}  ${line}  ${COINS[value]}` };
});

export interface QuestionPreset {
  label: string;
  question: string;
  /** 用神 */
  yongShen: string;
  /** The category under which its case is filed. */
  cat: string;
}

/**
 * Two presets share the cat 事业, so only label tells the entries apart.
 */
export const CATEGORIES: readonly QuestionPreset[] = [
  {
    label: '感情姻缘',
    question: '我与某人的感情发展如何？',
    yongShen: '妻财/官鬼',
    cat: '感情',
  },
  { label: '事业官运', question: '我的事业发展前景如何？', yongShen: '官鬼', cat: '事业' },
  { label: '求财财运', question: '近期的财运如何？', yongShen: '妻财', cat: '财运' },
  { label: '求职应聘', question: '这次求职能否顺利？', yongShen: '官鬼/父母', cat: '事业' },
  { label: '求学考试', question: '这次考试能否通过？', yongShen: '父母/官鬼', cat: '学业考试' },
  {
    label: '健康疾病',
    question: '身体状况与病情走势如何？',
    yongShen: '官鬼/子孙',
    cat: '健康疾病',
  },
  { label: '家宅房产', question: '购置这处房产是否合适？', yongShen: '父母', cat: '其他' },
  {
    label: '出行平安',
    question: '此次出行是否平安顺利？',
    yongShen: '父母/子孙',
    cat: '出行平安',
  },
];
