/** Of a double click only the first counts; the second meets what has taken the place of its button. */
export const firstClick =
  (action: () => void) =>
  ({ detail }: { detail: number }): void => {
    if (detail < 2) action();
  };
