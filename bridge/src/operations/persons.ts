import { request } from '../declare';
import type {
  BirthRow,
  PersonChange,
  PersonRecord,
  PersonRow,
  PersonStatRow,
} from '../records/persons';
import type { Maybe } from '../results';

export const persons = {
  listPersons: request<[groupId?: number | null], PersonRow[]>(),
  getPerson: request<[uid: string], Maybe<PersonRow>>(),
  addPerson: request<[input: PersonRecord], PersonRow>(),
  updatePerson: request<[uid: string, input: PersonChange], void>(),
  updatePersonBazi: request<[uid: string, bazi: string], void>(),
  deletePerson: request<[uid: string], void>(),
  upsertPersonStat: request<[uid: string, mingDizhi: string, ziweiDizhi: string], void>(),
  listPersonStats: request<[], PersonStatRow[]>(),
  deletePersonStat: request<[uid: string], void>(),
  /**
   * The next births after the row id `after`; with `onlyIncomplete`, only those without pillars or
   * statistics.
   */
  listBirths: request<[after: number, onlyIncomplete: boolean], BirthRow[]>(),
  /**
   * Stores pillars and statistics of many persons. Persons whose birth has changed meanwhile are
   * left out.
   */
  stateBirths: request<[births: readonly BirthRow[]], void>(),
};
