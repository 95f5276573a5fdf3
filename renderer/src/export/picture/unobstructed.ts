import './picture.css';

/** One at a time: the end of one would show what the next must not. */
let latest: Promise<unknown> = Promise.resolve();

/**
 * Runs what takes a picture of the page while nothing floats over the boards: no tool panel, pop-up,
 * menu or dialog, and no drawing unless it belongs to the picture. They keep their places and the
 * focus, and are back whatever happens.
 */
export function unobstructed<Answer>(
  shown: 'board' | 'drawing',
  takePicture: () => Promise<Answer>,
): Promise<Answer> {
  const { dataset } = document.documentElement;
  const taken = latest.then(async () => {
    dataset['picture'] = shown;
    try {
      await nextPaint();
      return await takePicture();
    } finally {
      delete dataset['picture'];
    }
  });
  latest = taken.catch(() => {});
  return taken;
}

/** A window that is covered paints no frames; its pictures are taken all the same. */
const UNSEEN_MS = 200;

/** Resolves once what was just changed is on screen. */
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
