/** Documents are white in every skin. */
const PAPER = { skin: 'default', tone: 'light', soft: '' };
const ATTRIBUTES = { 'data-skin': 'skin', 'data-tone': 'tone', 'data-soft': 'soft' } as const;

let wearers = 0;
/** The user's own skin, which is restored afterwards. */
let own = PAPER;
let watcher: MutationObserver | undefined;

/**
 * Called if the user changes the skin meanwhile, in any window. Remembers the choice and keeps the
 * page white.
 */
function keepForLater(changes: readonly MutationRecord[]): void {
  if (changes.length === 0) return;
  const { dataset } = document.documentElement;
  for (const { attributeName } of changes) {
    const key = ATTRIBUTES[attributeName as keyof typeof ATTRIBUTES];
    own = { ...own, [key]: dataset[key] ?? PAPER[key] };
  }
  Object.assign(dataset, PAPER);
  // Drops the changes that were just made here.
  watcher?.takeRecords();
}

/** Shows the page in the colours of documents. Returns a function that restores the user's skin. */
function putOnPaper(): () => void {
  const root = document.documentElement;
  if (wearers++ === 0) {
    const { skin = PAPER.skin, tone = PAPER.tone, soft = PAPER.soft } = root.dataset;
    own = { skin, tone, soft };
    Object.assign(root.dataset, PAPER);
    watcher = new MutationObserver(keepForLater);
    watcher.observe(root, { attributeFilter: Object.keys(ATTRIBUTES) });
  }
  return () => {
    if (--wearers > 0) return;
    keepForLater(watcher?.takeRecords() ?? []);
    watcher?.disconnect();
    Object.assign(root.dataset, own);
  };
}

/** For code that reads colours synchronously, so the user sees no change. */
export function inPaperColours<Result>(read: () => Result): Result {
  const takeOff = putOnPaper();
  try {
    return read();
  } finally {
    takeOff();
  }
}

/** True while pictures for a document are taken. */
export const isForDocument = (): boolean => wearers > 0;

/** For pictures, which capture the screen. The window is white meanwhile. */
export async function whilePaperWhite<Result>(
  takePictures: () => Promise<Result>,
): Promise<Result> {
  const takeOff = putOnPaper();
  try {
    return await takePictures();
  } finally {
    takeOff();
  }
}
