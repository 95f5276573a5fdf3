/**
 * Passes warnings to the console, declaring just the method it needs.
 */
declare const console: { warn(...values: unknown[]): void };

export function warn(...values: unknown[]): void {
  console.warn(...values);
}
