/** The longest text that one object may add to a line of the log. */
const OBJECT_LIMIT = 800;

/** Turns an argument of a console call into text for the log. */
export function fmtArg(value: unknown): string {
  if (value instanceof Error) return value.stack ?? value.message;
  if (typeof value !== 'object' || value === null) return String(value);
  try {
    const json = JSON.stringify(value);
    return json.length > OBJECT_LIMIT ? `${json.slice(0, OBJECT_LIMIT)}…` : json;
  } catch {
    return Object.prototype.toString.call(value);
  }
}
