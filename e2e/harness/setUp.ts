import { build } from '../../scripts/build.mjs';

/** Vitest calls this once before all tests, because they run the built application. */
export const setup = build;
