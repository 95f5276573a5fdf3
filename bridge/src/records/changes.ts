/** The parts of the archive whose changes are reported to pages. */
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
   * Persons and cases that were deleted, or changed in something that their tabs show. Absent if
   * another program has written into the archive, because then everything may be different.
   */
  uids?: string[];
  /** Renamed case categories, in order; the new name of a deleted one is empty. */
  categories?: [from: string, to: string][];
  /**
   * Only this window made the change. It may hold newer text than was stored, because the user is
   * still typing.
   */
  own: boolean;
}
