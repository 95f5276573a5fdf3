/**
 * Passed to a newer version by the older one that starts it. If the newer one doesn't come up, the
 * older one starts itself, or tells the user why neither did.
 */
export const TRIED = '--tried';

export const isTried = process.argv.includes(TRIED);
