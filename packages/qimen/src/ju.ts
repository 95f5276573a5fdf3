import type { Solar } from '@vondrel/engine';
import { CN_NUM } from './ganZhi';
import type { JuMethod } from './settingValues';
import { normalizeQimenTime, type QimenTime, secondsBetween } from './time';
import type { Dun, JuInfo, ManualJu, RunAnchor, ZiShi } from './types';
import { fuTouWithOffsetOf, JIE_QI_JU, type Yuan, yuanAt, yuanOfFuTou } from './yuan';
import { yuanByContinuousCount } from './zhiRun';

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

/** The results in which a method can differ from the 符头 rule of 拆补. */
interface Ruling {
  yuan: Yuan;
  dun?: Dun;
  number?: number;
  note?: string;
  /** Only for a method that reports 超神, 接气 or 正授. */
  chaoJieDays?: number;
}

const chaoJieOf = (days: number): string => (days === 0 ? '正授' : days > 0 ? '超神' : '接气');

/** An unknown method counts as 拆补 and keeps its own name. */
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
  const decide = METHODS[isMethod(method) ? method : 'CHAIBU'];
  const ruling = decide({ time, jieQi, yuan: yuanOfFuTou(fuTou), days, input });
  const { yuan, dun = term.dun, number = term.numbers[yuan], chaoJieDays, note } = ruling;
  return {
    dun,
    number,
    yuan,
    fuTou,
    method,
    label: labelOf(dun, number, yuan),
    chaoJie: chaoJieDays === undefined ? null : chaoJieOf(chaoJieDays),
    chaoJieDays: chaoJieDays ?? null,
    ...(note && { note }),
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

/** What a method decides by. */
interface Moment {
  time: QimenTime;
  jieQi: string;
  /** The yuan of the day's 符头. */
  yuan: Yuan;
  /** The days from the term in force to that 符头. */
  days: number;
  input: JuInput;
}

/**
 * The 超神 and 接气 of 换局 are meant, and so are the days of 茅山 (docs/rules-of-the-craft.md).
 */
const METHODS: Record<JuMethod | 'FUTOU', (moment: Moment) => Ruling> = {
  CHAIBU: ({ yuan }) => ({ yuan }),
  MAOSHAN: ({ time }) => ({ yuan: yuanAt(Math.floor(time.daysFromJieQi / 5)) }),
  JUNFEN: ({ time, yuan }) => ({ yuan: yuanByThirds(time) ?? yuan }),
  ZHIRUN: ({ time, jieQi }) => zhiRun(time, jieQi),
  HUANJU: ({ jieQi, yuan, days }) => ({ yuan, chaoJieDays: days, note: huanJuNote(jieQi, days) }),
  FUTOU: ({ jieQi, yuan, days, input }) => ({
    yuan,
    chaoJieDays: days,
    note: fuTouNote(jieQi, days, input),
  }),
};
const isMethod = (method: string): method is keyof typeof METHODS => Object.hasOwn(METHODS, method);

/**
 * 均分: divides the time between two terms into three equal parts. Undefined at the exact moment of a
 * term.
 */
function yuanByThirds({ solar, prevJieQiSolar, nextJieQiSolar }: QimenTime): Yuan | undefined {
  if (!prevJieQiSolar || !nextJieQiSolar) return undefined;
  const whole = secondsBetween(prevJieQiSolar, nextJieQiSolar);
  if (whole <= 0) return undefined;
  return yuanAt(Math.floor((3 * secondsBetween(prevJieQiSolar, solar)) / whole));
}

function zhiRun(time: QimenTime, jieQi: string): Ruling {
  const { isRepeated, daysAhead, ...counted } = yuanByContinuousCount(time);
  const round = isRepeated
    ? `（闰：${counted.jieQi}上元比节气早 ${daysAhead + 15} 天，已满 9 天，所以三元重复，这是第二遍）`
    : '';
  const otherTerm =
    counted.jieQi === jieQi ? '' : `；当值节气为「${jieQi}」，局数与阴阳遁随元，不随节气`;
  return {
    yuan: counted.yuan,
    // 阴阳遁 goes with the yuan: 夏至上元 is 阴遁 also in the days before 夏至.
    dun: counted.dun,
    number: counted.number,
    chaoJieDays: daysAhead,
    note: `置闰：每 5 日一元依次顺推，本盘落在「${counted.jieQi}${counted.yuan}」${round}${otherTerm}。`,
  };
}

/** 置闰 repeats yuan only in the terms before the solstices. */
const beforeSolstice = (jieQi: string): boolean => jieQi === '芒种' || jieQi === '大雪';

function huanJuNote(jieQi: string, days: number): string | undefined {
  if (!beforeSolstice(jieQi) || days < 9) return undefined;
  return `换局：本盘已到置闰条件（日差 ${days} 天 ≥ 9 天，节气 ${jieQi}）——换局法在此处不置闰、不改局数，仍按符头定元出盘。`;
}

/** The older 符头 method of saved configurations. Throws where it would have to repeat a yuan. */
function fuTouNote(
  jieQi: string,
  days: number,
  { runDays = 9, runAnchor }: JuInput,
): string | undefined {
  const anyTerm = runAnchor === 'ANY_JIEQI';
  if (!anyTerm && !beforeSolstice(jieQi)) {
    return `不置闰：锚为「芒种/大雪之后」（当前节气 ${jieQi}）`;
  }
  if (days < runDays) return undefined;
  const anchor = anyTerm ? '任意节气' : '芒种/大雪';
  throw new Error(
    `[qimen] 本盘${chaoJieOf(days)} ${Math.abs(days)} 天，已到置闰的 ${runDays} 天（${anchor}），符头法在此无法定局；请改用拆补法或置闰法`,
  );
}
