import type { PersonGroupRow } from './persons';

export type AddGroupAnswer = { ok: true; group: PersonGroupRow } | { ok: false; error: string };

/** Answer of the person exports and of the import. */
export type PersonFileAnswer =
  | { canceled: true }
  | { canceled: false; count: number; filePath: string };

export interface DataPathAnswer {
  /** The open database file, or the empty text. */
  path: string;
  /** Whether the user chose a place for it. */
  configured: boolean;
}

export type ChooseDataPathAnswer =
  | { canceled: true }
  | { canceled: false; ok: true; path: string }
  | { canceled: false; ok: false; error: string };

export type ResetDataPathAnswer =
  | { ok: true; path: string }
  | { ok: false; path: ''; error: string };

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

export type LogLevel = 'error' | 'warn' | 'info' | 'debug';
