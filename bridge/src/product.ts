/**
 * Holds the website address in one place, without a slash at its end.
 */
export const SHARE_WEBSITE_URL = 'https://www.vondrel.example';
