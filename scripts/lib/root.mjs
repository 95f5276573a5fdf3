/*
 * Finds the top folder from this module's own place, whatever the current directory.
 */
import path from 'node:path';

export const root = path.resolve(import.meta.dirname, '..', '..');
