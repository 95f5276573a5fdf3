/**
 * Tests only for an http or https scheme, in any letter case; a missing address gives false.
 */
export const isWebAddress = (address = ''): boolean => /^https?:\/\//i.test(address);
