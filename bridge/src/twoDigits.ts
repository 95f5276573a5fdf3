/** 7 becomes 07. */
export const twoDigits = (value: number | string): string => String(value).padStart(2, '0');
