/** Replaces what is empty by null, at any depth, as many services do. */
export function nullWhereEmpty(value: unknown): unknown {
  if (Array.isArray(value)) return value.length > 0 ? value.map(nullWhereEmpty) : null;
  if (typeof value !== 'object' || value === null) return value === '' ? null : (value ?? null);
  const members = Object.entries(value).map(([name, part]) => [name, nullWhereEmpty(part)]);
  return members.some(([, part]) => part !== null) ? Object.fromEntries(members) : null;
}

/** Leaves out all members with these names, at any depth. */
export const leaveOut = (value: unknown, names: readonly string[]): unknown =>
  JSON.parse(
    JSON.stringify(value ?? null, (name, part: unknown) =>
      names.includes(name) ? undefined : part,
    ),
  );
