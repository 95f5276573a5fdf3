/** Remembers what the user typed into forms, until the page is reloaded. */
const memory = new Map<string, unknown>();

export const readSessionMemory = (key: string): unknown => memory.get(key);

export function writeSessionMemory(key: string, value: unknown): void {
  memory.set(key, value);
}
