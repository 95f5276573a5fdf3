/** Returns an empty text for anything that is not a string. */
export const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');
