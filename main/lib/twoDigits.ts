/**
 * Pads with leading zeros: 5 gives "05", 123 stays "123".
 */
export const twoDigits = (value: number | string): string => String(value).padStart(2, '0');
