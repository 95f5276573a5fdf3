/** Answer of the person exports and of the import. */
export type PersonFileAnswer =
  | { canceled: true }
  | { canceled: false; count: number; filePath: string };

/** What was read from an older database; rows that were there already count too. */
export interface MigrationReport {
  found: true;
  dbPath: string;
  personsMigrated: number;
  groupsMigrated: number;
  notesMigrated: number;
  miaowangMigrated: number;
  errors: string[];
}
