/** The cell of a table holds more than names, so its column must not become too narrow. */
export const isSentence = (cell: string): boolean => cell.length > 14;
