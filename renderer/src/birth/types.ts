/** The birth data of a chart tab. */
export interface PersonInput {
  name: string;
  gender: 'male' | 'female';
  /** In the calendar of `dateType`; `month` is 1 … 12 also for a leap month. */
  year: number;
  month: number;
  day: number;
  hour: number;
  minute: number;
  /** The archive has only the date. Charts take 12:00, or the hour to which the user has stepped. */
  isHourUnknown?: true;
  dateType: 'solar' | 'lunar';
  isLeap?: boolean;
  /** Degrees, east and north positive. A longitude turns on true solar time. */
  longitude?: number;
  latitude?: number;
  cityName?: string;
}
