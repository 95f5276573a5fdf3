/**
 * Ignores the second click of a double click. It would run the action twice, or hit the button that
 * has replaced the first one.
 */
export function firstClick({ detail }: { detail: number }, action: () => unknown): void {
  if (detail < 2) void action();
}
