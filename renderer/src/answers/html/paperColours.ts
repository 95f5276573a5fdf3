/** Documents are white, whatever skin the user reads in. */
const PAPER = { skin: 'default', tone: 'light', soft: '' };
const ATTRIBUTES = { 'data-skin': 'skin', 'data-tone': 'tone', 'data-soft': 'soft' } as const;

let wearers = 0;
/** The user's look, which comes back afterwards. */
let own = PAPER;
let watcher: MutationObserver | undefined;

/** The user may choose another look meanwhile, in this window or in another one. */
function keepForLater(changes: readonly MutationRecord[]): void {
  if (changes.length === 0) return;
  const { dataset } = document.documentElement;
  for (const { attributeName } of changes) {
    const key = ATTRIBUTES[attributeName as keyof typeof ATTRIBUTES];
    own = { ...own, [key]: dataset[key] ?? PAPER[key] };
  }
  Object.assign(dataset, PAPER);
  // What was just put on is no choice of the user.
  watcher?.takeRecords();
}

/** Dresses the page like paper until the function is called that this one returns. */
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

/** For what reads colours at once: no frame shows them. */
export function inPaperColours<Result>(read: () => Result): Result {
  const takeOff = putOnPaper();
  try {
    return read();
  } finally {
    takeOff();
  }
}

/** For pictures, which show what is displayed: the window is white meanwhile. */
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
