/** What the user typed into forms; lasts as long as the page process. */
const memory = new Map<string, unknown>();

export const readSessionMemory = (key: string): unknown => memory.get(key);

export function writeSessionMemory(key: string, value: unknown): void {
  memory.set(key, value);
}
