/*
 * Plain values for a Gregorian year and month, where each step returns a new object and nothing
 * checks the range of a month.
 */
import { modulo } from '../core/utils';

export class SolarYear {
  static readonly MONTH_COUNT = 12;

  constructor(readonly year: number) {}

  static fromDate(date: Date): SolarYear {
    return new SolarYear(date.getFullYear());
  }

  getYear(): number {
    return this.year;
  }

  next(years: number): SolarYear {
    return new SolarYear(this.year + years);
  }

  toString(): string {
    return `${this.year}`;
  }

  toFullString(): string {
    return `${this.year}年`;
  }
}

export class SolarMonth {
  constructor(
    readonly year: number,
    readonly month: number,
  ) {}

  static fromDate(date: Date): SolarMonth {
    return new SolarMonth(date.getFullYear(), date.getMonth() + 1);
  }

  static fromYm(year: number, month: number): SolarMonth {
    return new SolarMonth(year, month);
  }

  getYear(): number {
    return this.year;
  }

  getMonth(): number {
    return this.month;
  }

  next(months: number): SolarMonth {
    // Counts months from year 0 so that steps cross years both ways: 2024-01 less 13 is 24275,
    // which gives year 2022, remainder 11, hence month 12.
    const count = this.year * 12 + this.month - 1 + months;
    return new SolarMonth(Math.floor(count / 12), modulo(count, 12) + 1);
  }
}
