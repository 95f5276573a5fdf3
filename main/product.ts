/** What this build is called and where people find it on the web. */
export const PRODUCT_NAME = 'Vondrel';
export const SITE_LINK = 'https://www.vondrel.example';
