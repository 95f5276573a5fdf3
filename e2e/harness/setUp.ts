import { build } from '../../scripts/build.mjs';

/** Once before all tests of a run: they drive what is built. */
export const setup = build;
