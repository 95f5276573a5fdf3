/** What is kept in the archive, as pages read it. */
export type ArchiveSubject =
  | 'persons'
  | 'personStats'
  | 'groups'
  | 'notes'
  | 'cases'
  | 'caseCategories'
  | 'brightness'
  | 'snapshots'
  | 'knowledge'
  | 'chats'
  | 'customSkills'
  | 'settings';

export interface ArchiveChange {
  subjects: ArchiveSubject[];
  /**
   * The persons and cases that are gone or no longer what a tab shows of them. Absent when another
   * database was opened: then anything may be different.
   */
  uids?: string[];
  /** Renamed case categories, in order; the new name of a deleted one is empty. */
  categories?: [from: string, to: string][];
  /** Made by this window alone, which may have more than is stored: a text that is being typed. */
  own: boolean;
}
