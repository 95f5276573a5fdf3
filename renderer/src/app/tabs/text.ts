/** The text itself, or the empty one for anything that is none. */
export const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');
