/**
 * Of a double click only the first counts: the second would do the same once more, or meet what has
 * taken the place of its button.
 */
export function firstClick({ detail }: { detail: number }, action: () => unknown): void {
  if (detail < 2) void action();
}
