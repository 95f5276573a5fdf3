import { LunarYear } from '../calendar';
import { add, CHEN, DizhiCollection, type DizhiRecord, MAO, ZI } from '../core/dizhi';
import { GenderEnum } from '../core/enums';
import { TianGanCollection, type TianGanRecord } from '../core/tiangan';
import { modulo, ObjectUtil, type OrEmpty } from '../core/utils';
import { WuXingJuCollection, type WuXingJuRecord } from '../core/wuxingju';
import { InputInfo } from '../ziwei/inputInfo';
import { type StarDecorateRecord, StarDecorateTable } from '../ziwei/starDecorateTable';
import type { StarRecord } from '../ziwei/stars';

/** The message of the failure when no year stem has the four transformations. */
export const CAL_YEAR_ERROR = 'error.fantui.calyearerror';

/** Both end years belong to a window. */
interface TimeRange {
  readonly start: number;
  readonly end: number;
}

const LONGEST_MONTH = 30;

/**
 * Infers births from what a Zi Wei chart shows, by reading the rules of its arrangement backwards.
 * Each run needs a new processor: call the four `init` operations in their order, then
 * `genInputInfoList`.
 */
export class FanTuiProcessor {
  /** 生年四化 */
  readonly shengNianMap = new Map<StarRecord, StarDecorateRecord>();
  readonly timeRange: readonly TimeRange[] = [
    { start: 1924, end: 1984 },
    { start: 1984, end: 2044 },
    { start: 2044, end: 2104 },
  ];
  chooseTimeRange: TimeRange | undefined;

  /* The branches on which the stars stand. */
  ziwei: OrEmpty<DizhiRecord> = {};
  zuofu: OrEmpty<DizhiRecord> = {};
  wenqu: OrEmpty<DizhiRecord> = {};
  hongluanZhi: DizhiRecord | undefined;
  santai: DizhiRecord | undefined;
  /** The branch of the year itself; 红鸾 decides where both are given. */
  nianZhi: DizhiRecord | undefined;

  mingGan: OrEmpty<TianGanRecord> = {};
  mingZhi: OrEmpty<DizhiRecord> = {};
  wuXingJuEnum: WuXingJuRecord | undefined;
  genderEnum = GenderEnum.MAIL;

  /** The stars that take 禄, 权, 科 and 忌. */
  initShengNian(
    luStarName: string,
    quanStarName: string,
    keStarName: string,
    jiStarName: string,
  ): void {
    const stars = buildStarTable();
    this.shengNianMap.clear();
    [luStarName, quanStarName, keStarName, jiStarName].forEach((name, i) => {
      const star = stars.get(name);
      const mark = StarDecorateTable.getInstance().starDecorateOf('ABCD'.charAt(i));
      if (star && mark) this.shengNianMap.set(star, mark);
    });
  }

  /** The names of branches; the last three may be empty or absent. */
  initXing(
    ziweiZhi: string,
    zuofuZhi: string,
    wenquZhi: string,
    hongluan?: string,
    santaiZhiName?: string,
    nianZhiName?: string,
  ): void {
    this.ziwei = DizhiCollection.fetchDizhiByName(ziweiZhi);
    this.zuofu = DizhiCollection.fetchDizhiByName(zuofuZhi);
    this.wenqu = DizhiCollection.fetchDizhiByName(wenquZhi);
    if (hongluan) this.hongluanZhi = branchOf(hongluan, '红鸾的地支');
    if (santaiZhiName) this.santai = branchOf(santaiZhiName, '三台的地支');
    if (nianZhiName) this.nianZhi = branchOf(nianZhiName, '年支');
  }

  initMing(mingGanStr: string, mingZhiStr: string, genderStr: string): void {
    const gan = given(TianGanCollection.fetchTianGanByName(mingGanStr), '命宫天干');
    const zhi = branchOf(mingZhiStr, '命宫地支');
    this.mingGan = gan;
    this.mingZhi = zhi;
    this.wuXingJuEnum = WuXingJuCollection.calWuXingJu(gan, zhi);
    this.genderEnum = genderStr === '男' ? GenderEnum.MAIL : GenderEnum.FEMAIL;
  }

  /** 0, 1 or 2 */
  initTimeRange(index: number): void {
    this.chooseTimeRange = given(this.timeRange[index], '时间段');
  }

  /** The births in the order of their days, all in one month; the year is −1 when none fits. */
  genInputInfoList(): InputInfo[] {
    const year = this.inferYear();
    const month = modulo(given(this.zuofu, '左辅的地支').index - CHEN.index, 12) + 1;
    const hour = add(ZI, given(this.wenqu, '文曲的地支').index - CHEN.index).hour();
    const dayCount = LunarYear.fromYear(year).getMonth(month)?.getDayCount() ?? LONGEST_MONTH;
    return this.inferDays()
      .filter((day) => day <= dayCount)
      .map((day) => {
        const input = new InputInfo();
        input.name = '反推';
        input.gender = this.genderEnum;
        input.setLunarDate(year, month, day, hour, 0, false);
        return input;
      });
  }

  private inferYear(): number {
    const gan = StarDecorateTable.getInstance().findTianGan(this.shengNianMap);
    if (!gan) throw new Error(CAL_YEAR_ERROR);
    // 红鸾 stands on 卯 in a 子 year and moves one branch back each year.
    const zhi = this.hongluanZhi
      ? add(ZI, MAO.index - this.hongluanZhi.index)
      : given(this.nianZhi, '红鸾的地支或年支');
    const { start, end } = given(this.chooseTimeRange, '时间段');
    for (let year = start; year <= end; year++) {
      const isYear =
        TianGanCollection.calTianByYear(year) === gan &&
        DizhiCollection.calDizhiByYear(year) === zhi;
      if (isYear) return year;
    }
    return -1;
  }

  private inferDays(): number[] {
    const wuXingJu = given(this.wuXingJuEnum, '命宫');
    const zuofu = given(this.zuofu, '左辅的地支');
    const days = Array.from({ length: LONGEST_MONTH }, (_, i) => i + 1);
    return days.filter(
      (day) =>
        WuXingJuCollection.calZiWeiDiZhi(wuXingJu, day) === this.ziwei &&
        // 三台 starts from 左辅 on day 1.
        (!this.santai || add(zuofu, day - 1) === this.santai),
    );
  }
}

/** Every star that some stem transforms under the present options, by its name. */
function buildStarTable(): ReadonlyMap<string, StarRecord> {
  const rows = StarDecorateTable.getInstance().fetchStarDecorateTable();
  const stars = [...rows.values()].flatMap((row) => [...row.keys()]);
  return new Map(stars.map((star) => [star.name, star]));
}

const branchOf = (name: string, entry: string): DizhiRecord =>
  given(DizhiCollection.fetchDizhiByName(name), entry);

/** The record, or a failure that tells the user which entry is missing. */
function given<T>(record: OrEmpty<T> | undefined, entry: string): T {
  if (ObjectUtil.isNull(record)) throw new Error(`缺少${entry}`);
  return record as T;
}
