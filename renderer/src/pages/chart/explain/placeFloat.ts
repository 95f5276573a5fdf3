interface Point {
  x: number;
  y: number;
}

interface Size {
  width: number;
  height: number;
}

/** Distances to the pointer, and to the edge of the window. */
const GAP_X = 14;
const GAP_Y = 10;
const PAD = 10;

/** Beside the pointer, on the other side of it near an edge, and in any case inside the window. */
export function placeFloat({ x, y }: Point, panel: Size, view: Size) {
  return {
    left: placeOn(x, GAP_X, panel.width, view.width),
    top: placeOn(y, GAP_Y, panel.height, view.height),
  };
}

function placeOn(pointer: number, gap: number, length: number, room: number): number {
  const last = room - PAD - length;
  const after = pointer + gap;
  const place = after > last ? pointer - gap - length : after;
  return Math.round(Math.min(Math.max(PAD, place), Math.max(PAD, last)));
}
