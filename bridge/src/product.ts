/** Where people find this product on the web. */
export const SITE_LINK = 'https://www.vondrel.example';
