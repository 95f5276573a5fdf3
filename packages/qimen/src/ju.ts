import { present, type Solar } from '@vondrel/engine';
import { CN_NUM, GAN, JIA_ZI_60, jiaZiIndex, modulo } from './ganZhi';
import { normalizeQimenTime, type QimenTime, secondsBetween } from './time';
import type { Dun, JuInfo, ManualJu, RunAnchor, ZiShi } from './types';

const YUAN = ['上元', '中元', '下元'] as const;
type Yuan = (typeof YUAN)[number];

interface JieQiJu {
  readonly dun: Dun;
  readonly numbers: Readonly<Record<Yuan, number>>;
}

/** Each term is followed by the numbers of its three yuan. */
const juTable = (dun: Dun, text: string): [string, JieQiJu][] =>
  text.split(' ').map((entry) => {
    const [上元 = 0, 中元 = 0, 下元 = 0] = entry.slice(2).split('').map(Number);
    return [entry.slice(0, 2), { dun, numbers: { 上元, 中元, 下元 } }];
  });

export const JIE_QI_JU: ReadonlyMap<string, JieQiJu> = new Map([
  ...juTable(
    'yang',
    '冬至174 小寒285 大寒396 立春852 雨水963 惊蛰174 ' +
      '春分396 清明417 谷雨528 立夏417 小满528 芒种639',
  ),
  ...juTable(
    'yin',
    '夏至936 小暑825 大暑714 立秋258 处暑147 白露936 ' +
      '秋分714 寒露693 霜降582 立冬693 小雪582 大雪471',
  ),
]);

/** 符头: the 甲 or 己 day that heads the five days of a day, and how far back it lies. */
export function fuTouWithOffsetOf(dayGanZhi: string): { fuTou: string; daysBack: number } {
  const position = jiaZiIndex(dayGanZhi);
  if (position < 0) return { fuTou: '', daysBack: 0 };
  const daysBack = GAN.indexOf(dayGanZhi.charAt(0)) % 5;
  return { fuTou: JIA_ZI_60[position - daysBack] ?? '', daysBack };
}

const yuanAt = (position: number): Yuan => YUAN[Math.min(Math.max(position, 0), 2)] ?? '上元';

/** Upper, middle and lower yuan take turns through the sixty-cycle, five days each. */
export function yuanOfFuTou(fuTou: string): Yuan {
  return yuanAt(Math.floor(jiaZiIndex(fuTou) / 5) % 3);
}

interface CountedYuan {
  readonly jieQi: string;
  readonly yuan: Yuan;
  readonly number: number;
  readonly dun: Dun;
}

/** The 72 yuan of a year in order, from 冬至上元. */
export const LIAN_XU_72: readonly CountedYuan[] = [...JIE_QI_JU].flatMap(
  ([jieQi, { dun, numbers }]) => YUAN.map((yuan) => ({ jieQi, yuan, number: numbers[yuan], dun })),
);

/** The Julian day of 2025-12-21, 甲子 and the winter solstice: 冬至上元 begins. */
const LIAN_XU_ANCHOR = 2_461_031;

/**
 * 连续推元: a yuan every five days from the anchor, never set back by a solar term, so that it
 * moves against the terms by about five days a year.
 */
export function yuanByContinuousCount(time: QimenTime): CountedYuan {
  const { daysBack } = fuTouWithOffsetOf(time.dayGanZhi);
  const civilDay = time.solar.getDayNumber();
  const dayOfPillar = time.lunar.getDayInGanZhi() === time.dayGanZhi ? civilDay : civilDay + 1;
  const blocks = Math.floor((dayOfPillar - daysBack - LIAN_XU_ANCHOR) / 5);
  return present(LIAN_XU_72[modulo(blocks, 72)]);
}

export interface JuInput {
  /** After the true-solar shift. */
  askTime: Solar;
  juMethod?: string;
  ziShi?: ZiShi;
  runDays?: number;
  runAnchor?: RunAnchor;
  manualJu?: ManualJu;
  manualJieQi?: string;
}

/** What a method decides beyond the 符头 rule of 拆补. */
interface Ruling {
  yuan: Yuan;
  number?: number;
  note?: string;
  /** Whether the method reports 超神, 接气 or 正授. */
  chaoJie?: boolean;
}

/** The day's 符头 and its distance from the day of the term in force. */
interface FuTouDay {
  fuTou: string;
  days: number;
  chaoJie: string;
}

/** Any method that is not known counts as 拆补, under its own name. */
export function calcJu(input: JuInput): JuInfo {
  const method = input.juMethod ?? 'CHAIBU';
  if (input.manualJu) return setByHand(input.manualJu, method);

  const time = normalizeQimenTime(input.askTime, 0, input.ziShi);
  const jieQi = input.manualJieQi ?? time.prevJieQiName;
  const term = JIE_QI_JU.get(jieQi);
  if (!term) {
    throw new Error(
      input.manualJieQi === undefined
        ? '[qimen] 查不到这一时刻的当值节气，无法定局'
        : `[qimen] 「${jieQi}」不是二十四节气之一，无法定局`,
    );
  }

  const { fuTou, daysBack } = fuTouWithOffsetOf(time.dayGanZhi);
  const days = time.daysFromJieQi - daysBack;
  const chaoJie = days === 0 ? '正授' : days > 0 ? '超神' : '接气';
  const ruling = rule(method, time, jieQi, { fuTou, days, chaoJie }, input);
  const number = ruling.number ?? term.numbers[ruling.yuan];
  return {
    dun: term.dun,
    number,
    yuan: ruling.yuan,
    fuTou,
    method,
    label: labelOf(term.dun, number, ruling.yuan),
    chaoJie: ruling.chaoJie ? chaoJie : null,
    chaoJieDays: ruling.chaoJie ? days : null,
    ...(ruling.note && { note: ruling.note }),
  };
}

function labelOf(dun: Dun, number: number, end: string): string {
  return `${dun === 'yang' ? '阳' : '阴'}遁${CN_NUM[number]}局 ${end}`;
}

function setByHand({ dun, number }: ManualJu, method: string): JuInfo {
  if (dun !== 'yang' && dun !== 'yin') {
    throw new Error(`[qimen] 手动定局须为阳遁或阴遁，而不是「${String(dun)}」`);
  }
  if (!Number.isInteger(number) || number < 1 || number > 9) {
    throw new Error(`[qimen] 手动定局的局数须为 1 至 9，而不是 ${number}`);
  }
  const label = labelOf(dun, number, '手动');
  return { dun, number, yuan: '上元', fuTou: '', method, label, chaoJie: null, chaoJieDays: null };
}

function rule(
  method: string,
  time: QimenTime,
  jieQi: string,
  day: FuTouDay,
  input: JuInput,
): Ruling {
  const yuan = yuanOfFuTou(day.fuTou);
  switch (method) {
    case 'MAOSHAN':
      return { yuan: yuanAt(Math.floor(time.daysFromJieQi / 5)) };
    case 'JUNFEN':
      return { yuan: yuanByThirds(time) ?? yuan };
    case 'ZHIRUN':
      return zhiRun(time, jieQi);
    case 'HUANJU':
      return { yuan, chaoJie: true, note: huanJuNote(jieQi, day.days) };
    case 'FUTOU':
      return { yuan, chaoJie: true, note: fuTouNote(jieQi, day, input) };
    default:
      return { yuan };
  }
}

/** 均分: the time between two terms in three equal parts; none on the very moment of a term. */
function yuanByThirds({ solar, prevJieQiSolar, nextJieQiSolar }: QimenTime): Yuan | undefined {
  if (!prevJieQiSolar || !nextJieQiSolar) return undefined;
  const whole = secondsBetween(prevJieQiSolar, nextJieQiSolar);
  if (whole <= 0) return undefined;
  return yuanAt(Math.floor((3 * secondsBetween(prevJieQiSolar, solar)) / whole));
}

function zhiRun(time: QimenTime, jieQi: string): Ruling {
  const counted = yuanByContinuousCount(time);
  const dun = JIE_QI_JU.get(jieQi)?.dun;
  const where = `本盘落在「${counted.jieQi}${counted.yuan}」`;
  const drift =
    counted.jieQi === jieQi
      ? '。'
      : `（当值节气为「${jieQi}」；连续推元与真实节气在交界处会相差数日，局数以连续推元为准）。`;
  const side =
    counted.dun === dun ? '' : ` 阴阳遁按当值节气「${jieQi}」取${dun === 'yang' ? '阳' : '阴'}遁。`;
  return {
    yuan: counted.yuan,
    number: counted.number,
    chaoJie: true,
    note: `置闰：按连续推元定局——自冬至（符头日）起每 5 日一元顺推、不顺节气重置，${where}${drift}${side}`,
  };
}

/** 置闰 is due before the solstices. */
const beforeSolstice = (jieQi: string): boolean => jieQi === '芒种' || jieQi === '大雪';

function huanJuNote(jieQi: string, days: number): string | undefined {
  if (!beforeSolstice(jieQi) || days < 9) return undefined;
  return `换局：本盘已到置闰条件（日差 ${days} 天 ≥ 9 天，节气 ${jieQi}）——换局法在此处不置闰、不改局数，仍按符头定元出盘。`;
}

/** The older 符头 method of saved configurations: refuses where it would have to repeat a yuan. */
function fuTouNote(
  jieQi: string,
  { days, chaoJie }: FuTouDay,
  { runDays = 9, runAnchor }: JuInput,
): string | undefined {
  const anyTerm = runAnchor === 'ANY_JIEQI';
  if (!anyTerm && !beforeSolstice(jieQi)) {
    return `不置闰：锚为「芒种/大雪之后」（当前节气 ${jieQi}）`;
  }
  if (days < runDays) return undefined;
  const anchor = anyTerm ? '任意节气' : '芒种/大雪';
  throw new Error(
    `[qimen] 本盘${chaoJie} ${Math.abs(days)} 天，已到置闰的 ${runDays} 天（${anchor}），符头法在此无法定局；请改用拆补法或置闰法`,
  );
}
