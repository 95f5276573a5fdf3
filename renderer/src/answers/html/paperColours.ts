/** Documents are white, whatever skin the user reads in. */
const PAPER = { skin: 'default', tone: 'light', soft: '' };

let wearers = 0;
let own = PAPER;

/** Dresses the page like paper until the function is called that this one returns. */
function putOnPaper(): () => void {
  const { dataset } = document.documentElement;
  const { skin = PAPER.skin, tone = PAPER.tone, soft = PAPER.soft } = dataset;
  if (wearers++ === 0) own = { skin, tone, soft };
  Object.assign(dataset, PAPER);
  return () => {
    if (--wearers === 0) Object.assign(dataset, own);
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
