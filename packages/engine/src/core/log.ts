declare const console: { log(...values: unknown[]): void };

/** Writes a line to the console of the process that runs the engine. */
export function log(...values: unknown[]): void {
  console.log(...values);
}
