/** Documents are white in every skin. */
const PAPER = { skin: 'default', tone: 'light', soft: '' };

/**
 * The page has the colours of documents while `read` runs. The user sees no change, because nothing
 * is painted meanwhile.
 */
export function inPaperColours<Result>(read: () => Result): Result {
  const { dataset } = document.documentElement;
  const { skin = PAPER.skin, tone = PAPER.tone, soft = PAPER.soft } = dataset;
  Object.assign(dataset, PAPER);
  try {
    return read();
  } finally {
    Object.assign(dataset, { skin, tone, soft });
  }
}
