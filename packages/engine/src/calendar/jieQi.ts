import type { Solar } from './dates';

const JIE_QI: readonly string[] = (
  '冬至 小寒 大寒 立春 雨水 惊蛰 春分 清明 谷雨 立夏 小满 芒种 ' +
  '夏至 小暑 大暑 立秋 处暑 白露 秋分 寒露 霜降 立冬 小雪 大雪'
).split(' ');

const ALIASES: ReadonlyMap<string, string> = new Map([
  ['DONG_ZHI', '冬至'],
  ['DA_HAN', '大寒'],
  ['XIAO_HAN', '小寒'],
  ['LI_CHUN', '立春'],
  ['DA_XUE', '大雪'],
  ['YU_SHUI', '雨水'],
  ['JING_ZHE', '惊蛰'],
]);

/** The keys of a term map; the capitals stand for terms of the years before and after. */
const JIE_QI_IN_USE: readonly string[] = [
  'DA_XUE',
  ...JIE_QI,
  'DONG_ZHI',
  'XIAO_HAN',
  'DA_HAN',
  'LI_CHUN',
  'YU_SHUI',
  'JING_ZHE',
];

/** The 节 that open the lunar months, from the first month. */
const JIE: readonly string[] = [...JIE_QI.filter((_, i) => i % 2 === 1 && i > 1), '小寒'];

/** Solar terms of one Gregorian year by the keys of `JieQi.JIE_QI_IN_USE`, in that order. */
export type TermMap = ReadonlyMap<string, Solar>;

/** A solar term (节气) and its moment. */
export class JieQi {
  static readonly JIE_QI = JIE_QI;
  static readonly JIE_QI_IN_USE = JIE_QI_IN_USE;
  static readonly JIE = JIE;

  private jie = false;
  private qi = false;

  constructor(
    private name: string,
    private solar: Solar,
  ) {}

  static convertJieQi(key: string): string {
    return ALIASES.get(key) ?? key;
  }

  /**
   * The nearest term at or after `solar`, or at or before it. With `wholeDay` only the dates count.
   * Undefined if `terms` has none.
   */
  static getNearJieQi(
    forward: boolean,
    conditions: readonly string[] | undefined,
    wholeDay: boolean,
    solar: Solar,
    terms: TermMap,
  ): JieQi | undefined {
    const order = (a: Solar, b: Solar) => (forward ? 1 : -1) * a.compare(b, wholeDay);
    let near: JieQi | undefined;
    for (const [key, term] of terms) {
      const name = JieQi.convertJieQi(key);
      if (conditions?.length && !conditions.includes(name)) continue;
      if (order(term, solar) < 0) continue;
      if (!near || order(term, near.solar) < 0) near = new JieQi(name, term);
    }
    return near;
  }

  static getNextJie(wholeDay = false, solar: Solar, terms: TermMap): JieQi | undefined {
    return JieQi.getNearJieQi(true, JIE, wholeDay, solar, terms);
  }

  static getPrevJie(wholeDay = false, solar: Solar, terms: TermMap): JieQi | undefined {
    return JieQi.getNearJieQi(false, JIE, wholeDay, solar, terms);
  }

  getName(): string {
    return this.name;
  }

  setName(name: string): void {
    this.name = name;
    const position = JIE_QI.indexOf(name);
    if (position < 0) return;
    if (position % 2 === 0) this.qi = true;
    else this.jie = true;
  }

  getSolar(): Solar {
    return this.solar;
  }

  getMySolar(): Solar {
    return this.solar;
  }

  setSolar(solar: Solar): void {
    this.solar = solar;
  }

  isJie(): boolean {
    return this.jie;
  }

  isQi(): boolean {
    return this.qi;
  }

  toString(): string {
    return this.name;
  }
}
