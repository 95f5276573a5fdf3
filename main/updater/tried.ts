/**
 * Said to a newer version when an older one starts it. If it doesn't come up, the older one does, or
 * tells the user why neither did.
 */
export const TRIED = '--tried';

export const isTried = process.argv.includes(TRIED);
