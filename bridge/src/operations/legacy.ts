/*
 * Declares requests for files of persons and for taking over a legacy database.
 */
import { request } from '../declare';
import type { MigrationReport, PersonFileAnswer } from '../records/legacy';

/**
 * Spread into `db`, whereas `migrate` is a group of its own.
 */
export const personFiles = {
  exportData: request<[], PersonFileAnswer>(),
  exportDataPlain: request<[], PersonFileAnswer>(),
  importData: request<[], PersonFileAnswer>(),
};

/**
 * `findLegacy` can resolve to null, which `run` does not accept, so callers have to rule it out
 * first.
 */
export const migrate = {
  findLegacy: request<[], string | null>(),
  run: request<[dbPath: string], MigrationReport>(),
};
