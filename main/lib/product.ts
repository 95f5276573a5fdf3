/**
 * Keeps the product's name in one constant for other modules.
 */
export const PRODUCT_NAME = 'Vondrel';
