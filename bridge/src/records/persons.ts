/** A text column that older files may hold without a value. */
export type StoredText = string | null;

/** `EN` is a solar birth date, `CN` a lunar one. */
export type DateType = 'EN' | 'CN';

/** Only `RUN` means a leap lunar month. */
export type MonthType = 'RUN' | 'NORMAL' | 'CUR_MONTH' | 'EMPTY';

export interface PersonRow {
  id: number;
  groupId: number | null;
  uid: string;
  name: string;
  /** 1 male, 0 female. */
  gender: number;
  /** YYYY-MM-DD HH:MM in the calendar of `dateType`. */
  bornDate: string;
  /** The eight characters, or empty until they are worked out. */
  bazi: StoredText;
  dateType: DateType | null;
  monthType: MonthType | null;
  city: StoredText;
  longitude: number | null;
  latitude: number | null;
  remark: StoredText;
  source: 'new' | 'legacy' | 'import' | null;
  /** The serial number that the cloud service gave this person. */
  fateCode: StoredText;
  createTime: StoredText;
  updateTime: StoredText;
}

type GivenByPage = Omit<PersonRow, 'id' | 'uid' | 'source' | 'createTime' | 'updateTime'>;

/** What a page sends to add a person. */
export type PersonRecord = Pick<PersonRow, 'name' | 'gender' | 'bornDate'> & Partial<GivenByPage>;

/** An absent field keeps the stored value; a field without value (`null`) clears it. */
export type PersonChange = Partial<Omit<PersonRecord, 'fateCode'>>;

/** The palace positions by which the archive filters persons. */
export interface PersonStatRow {
  uid: string;
  /** Branch of the life palace. */
  mingDizhi: StoredText;
  /** Branch of the palace that holds 紫微. */
  ziweiDizhi: StoredText;
  updateTime: StoredText;
}

/** The fields from which pillars and palace positions are calculated. */
export const BIRTH_FIELDS = ['bornDate', 'dateType', 'monthType', 'longitude'] as const;

/**
 * The pillars and palace positions that lists show, with the fields from which they are calculated.
 */
export interface BirthRow extends Pick<
  PersonRow,
  'id' | 'uid' | 'bazi' | (typeof BIRTH_FIELDS)[number]
> {
  mingDizhi: StoredText;
  ziweiDizhi: StoredText;
}
