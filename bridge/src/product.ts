/** Where people find this product on the web. */
export const SHARE_WEBSITE_URL = 'https://www.vondrel.example';
