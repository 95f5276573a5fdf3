/**
 * Keeps the last answer for a pack and its version, because users often come back to the same book.
 * A failure isn't kept.
 */
export function keepLast<Value>(read: (packId: string) => Promise<Value>) {
  let last = { of: '', value: undefined as Value | undefined };
  return async (packId: string, version: string): Promise<Value> => {
    const of = `${packId} ${version}`;
    if (last.of === of && last.value !== undefined) return last.value;
    const value = await read(packId);
    last = { of, value };
    return value;
  };
}
