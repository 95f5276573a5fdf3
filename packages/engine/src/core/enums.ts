/** The form in which a birth date was entered. */
export enum DateTypeEnum {
  SOLAR = 0,
  LUNAR = 1,
}

export enum GenderEnum {
  FEMAIL = 0,
  MAIL = 1,
}
