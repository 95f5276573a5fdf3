import './picture.css';

/** Pictures are taken one at a time, because the end of one shows the hidden elements again. */
let latest: Promise<unknown> = Promise.resolve();

/**
 * Runs `takePicture` while everything that floats over the boards is invisible: panels, menus,
 * dialogs and, unless it belongs to the picture, the drawing. They keep their positions and the
 * focus, and always come back.
 */
export function unobstructed<Answer>(
  shown: 'board' | 'drawing',
  takePicture: () => Promise<Answer>,
): Promise<Answer> {
  const { dataset } = document.documentElement;
  const taken = latest.then(async () => {
    dataset['picture'] = shown;
    try {
      endAnimations();
      await nextPaint();
      return await takePicture();
    } finally {
      delete dataset['picture'];
    }
  });
  latest = taken.catch(() => {});
  return taken;
}

/** Otherwise a panel that was opened just before would be half transparent. */
function endAnimations(): void {
  for (const animation of document.getAnimations()) {
    if (animation.effect?.getComputedTiming().endTime !== Infinity) animation.finish();
  }
}

/** A covered window renders no frames, but can still be captured. So the wait is limited. */
const UNSEEN_MS = 200;

/** Resolves when the latest changes are on screen. */
export function nextPaint(): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, UNSEEN_MS);
    requestAnimationFrame(() =>
      requestAnimationFrame(() => {
        clearTimeout(timer);
        resolve();
      }),
    );
  });
}

/** Stays the same while the board keeps its size, its place and its colours. */
export function lookOf(element: Element): string {
  const { x, y, width, height } = element.getBoundingClientRect();
  const page = Array.from(document.documentElement.attributes, ({ value }) => value);
  return [x, y, width, height, element.scrollHeight, ...page].join();
}
