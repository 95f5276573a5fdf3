/** Of a double click only the first counts; the second meets what has taken the place of its button. */
export function firstClick({ detail }: { detail: number }, action: () => unknown): void {
  if (detail < 2) void action();
}
