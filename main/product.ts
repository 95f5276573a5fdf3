/** What this build is called. */
export const PRODUCT_NAME = 'Vondrel';
