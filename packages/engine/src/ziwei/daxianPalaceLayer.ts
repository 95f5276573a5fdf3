import { DizhiCollection, type DizhiRecord } from '../core/dizhi';
import { TianGanCollection, type TianGanRecord } from '../core/tiangan';
import { type OrEmpty, present } from '../core/utils';

/** The part of the context that is read here: the lunar year of birth. */
interface BirthYear {
  readonly arrangeCharParam: { readonly year: number };
}

/** A span of ages: a decade (大限), or the child limit (童限) before the first one. */
export class DaxianPalaceLayer {
  dizhi: OrEmpty<DizhiRecord> = {};
  tianGan: OrEmpty<TianGanRecord> = {};
  startAge = 0;
  endAge = 0;
  /** Of the child limit only; a decade keeps its years in its palace. */
  startYear = 0;
  endYear = 0;
  /* Each of these four lists has one entry per age. */
  yearList: number[] = [];
  yearGanZhiList: string[] = [];
  yearGanList: OrEmpty<TianGanRecord>[] = [];
  ageList: number[] = [];

  addInfo(
    context: BirthYear,
    dizhi: DizhiRecord,
    tianGan: TianGanRecord,
    startAge: number,
    endAge: number,
  ): void {
    this.dizhi = dizhi;
    this.tianGan = tianGan;
    this.startAge = startAge;
    this.endAge = endAge;
    this.calYearList(startAge, endAge, context.arrangeCharParam.year);
  }

  /** The ages before the first decade, filled up to ten entries with -1. */
  addInfoForTongXian(context: BirthYear, firstDecadeStartAge: number): void {
    const birthYear = context.arrangeCharParam.year;
    this.startAge = 1;
    this.endAge = firstDecadeStartAge - 1;
    this.startYear = birthYear;
    this.endYear = birthYear + this.endAge - 1;
    this.calYearList(1, this.endAge, birthYear);
    while (this.yearList.length < 10) {
      this.yearList.push(-1);
      this.yearGanList.push({});
      this.yearGanZhiList.push('');
      this.ageList.push(-1);
    }
  }

  calYearList(startAge: number, endAge: number, birthYear: number): void {
    for (let age = startAge; age <= endAge; age++) {
      const year = birthYear + age - 1;
      const tianGan = TianGanCollection.calTianByYear(year);
      this.yearList.push(year);
      this.yearGanList.push(tianGan);
      this.yearGanZhiList.push(
        this.calYearGanZhi(tianGan, present(DizhiCollection.calDizhiByYear(year))),
      );
      this.ageList.push(age);
    }
  }

  calYearGanZhi(tianGan: TianGanRecord, dizhi: DizhiRecord): string {
    return tianGan.desc() + dizhi.desc();
  }

  findDaxianTianGan(year: number): OrEmpty<TianGanRecord> {
    return this.yearGanList[this.yearList.indexOf(year)] ?? {};
  }

  isInDaXian(year: number): boolean {
    return this.yearList.includes(year);
  }

  getAgeByYear(year: number): number | undefined {
    return this.ageList[this.yearList.indexOf(year)];
  }
}
