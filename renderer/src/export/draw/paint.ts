/*
 * Draws the shapes of a drawing on a 2D canvas and, when the whole drawing is wanted, the aids
 * above them. Control runs from the bottom layer up: shapes, dashed border, selection frame,
 * preview of the running drag, then the crop mask. Painting the shapes also clears the area, so it
 * has to come first. Strokes pass through one helper that sets the pen and restores it, while fill
 * colours and fonts are set directly and stay on the pen.
 */
import type { DrawingState } from './drawing';
import {
  type Box,
  boundsOf,
  boxBetween,
  type DrawingShape,
  type Point,
  type TextFont,
} from './shapes';

type Pen = CanvasRenderingContext2D;

const FILL_OPACITY = 0.45;
const PREVIEW_OPACITY = 0.6;
/** The gap between a selected shape and its frame. */
const SELECTION_GAP = 6;

/** Paints only the shapes, as they belong to a picture of the board. */
export function paintShapes(
  pen: Pen,
  shapes: readonly DrawingShape[],
  width: number,
  height: number,
): void {
  pen.clearRect(0, 0, width, height);
  pen.lineCap = 'round';
  pen.lineJoin = 'round';
  for (const shape of shapes) paintShape(pen, shape);
}

/** Paints the whole drawing. `width` and `height` are in pixels of the page. */
export function paint(pen: Pen, state: DrawingState, width: number, height: number): void {
  const { shapes, moveSel, drag, color } = state;
  paintShapes(pen, shapes, width, height);
  stroked(pen, { color: 'rgba(128,128,128,0.35)', width: 1.5, dash: [6, 4] }, () =>
    pen.strokeRect(1, 1, width - 3, height - 3),
  );

  const selected = moveSel === null ? undefined : shapes[moveSel];
  if (selected) {
    const { x, y, w, h } = boundsOf(selected);
    // A horizontal line from (100, 100) to (200, 100) has a box of 100 × 0, so its frame starts at
    // (94, 94) and measures 112 × 12.
    const [frameWidth, frameHeight] = [w, h].map((side) => Math.max(8, side + 2 * SELECTION_GAP));
    stroked(pen, { color: '#1e88e5', width: 1.2, dash: [4, 3], opacity: 0.85 }, () =>
      pen.strokeRect(x - SELECTION_GAP, y - SELECTION_GAP, frameWidth!, frameHeight!),
    );
  }

  if (drag) {
    const look = { color, width: 1.5, dash: [6, 4], opacity: PREVIEW_OPACITY };
    stroked(pen, look, () => paintDrag(pen, state.tool, drag.start, drag.cur, drag.points));
  }
  if (state.tool === 'crop') {
    // During a drag, the new box replaces the stored one, so the mask follows the pointer.
    const crop = drag ? boxBetween(drag.start, drag.cur) : state.cropRect;
    if (crop) paintCrop(pen, crop, color, width, height);
  }
}

interface Stroke {
  color: string;
  width: number;
  dash?: number[];
  opacity?: number;
}

function stroked(pen: Pen, { color, width, dash = [], opacity = 1 }: Stroke, draw: () => void) {
  pen.save();
  pen.strokeStyle = color;
  pen.lineWidth = width;
  pen.setLineDash(dash);
  pen.globalAlpha = opacity;
  draw();
  pen.restore();
}

function paintShape(pen: Pen, shape: DrawingShape): void {
  const { color } = shape;
  pen.fillStyle = color;
  if (shape.type === 'text') {
    pen.font = cssFont(shape.font);
    pen.fillText(shape.text, shape.x1, shape.y1);
    return;
  }
  stroked(pen, { color, width: shape.width }, () => {
    if (shape.type === 'freehand') return strokePath(pen, shape.points);
    const { x1, y1, x2, y2 } = shape;
    if (shape.type === 'arrow') return drawArrow(pen, x1, y1, x2, y2);
    const [start, end] = [
      { x: x1, y: y1 },
      { x: x2, y: y2 },
    ];
    if (shape.type === 'line') return strokePath(pen, [start, end]);
    outline(pen, shape.type, boxBetween(start, end));
    if (shape.filled) {
      // `fill` keeps the path, so the stroke below can reuse it. The opacity must be back at 1 by
      // then, or the outline would be as faint as the filling.
      pen.globalAlpha = FILL_OPACITY;
      pen.fill();
      pen.globalAlpha = 1;
    }
    pen.stroke();
  });
}

const cssFont = ({ family, size, bold }: TextFont): string =>
  `${bold ? 'bold ' : ''}${size}px "${family}"`;

function strokePath(pen: Pen, points: readonly Point[]): void {
  pen.beginPath();
  // On a new path, the first `lineTo` sets the starting point, so no `moveTo` is needed.
  for (const { x, y } of points) pen.lineTo(x, y);
  pen.stroke();
}

function outline(pen: Pen, type: 'rect' | 'ellipse', { x, y, w, h }: Box): void {
  pen.beginPath();
  if (type === 'rect') pen.rect(x, y, w, h);
  else pen.ellipse(x + w / 2, y + h / 2, w / 2, h / 2, 0, 0, 2 * Math.PI);
}

const HEAD_LENGTH = 10;
const HEAD_HALF_WIDTH = 4;

/** A line with an arrow head. All heads have the same size. */
function drawArrow(pen: Pen, x1: number, y1: number, x2: number, y2: number): void {
  strokePath(pen, [
    { x: x1, y: y1 },
    { x: x2, y: y2 },
  ]);
  // Without a length there is no direction: `atan2(0, 0)` is 0, which would give a head that
  // points right.
  if (x1 === x2 && y1 === y2) return;
  const direction = Math.atan2(y2 - y1, x2 - x1);
  const half = Math.atan(HEAD_HALF_WIDTH / HEAD_LENGTH);
  const barb = Math.hypot(HEAD_LENGTH, HEAD_HALF_WIDTH);
  // For an arrow that points right and ends at (200, 100), `direction` is 0 and the barbs end at
  // (190, 96) and (190, 104).
  for (const angle of [direction + half, direction - half]) {
    strokePath(pen, [
      { x: x2, y: y2 },
      { x: x2 - barb * Math.cos(angle), y: y2 - barb * Math.sin(angle) },
    ]);
  }
}

function paintDrag(
  pen: Pen,
  tool: DrawingState['tool'],
  start: Point,
  cur: Point,
  points: readonly Point[],
): void {
  if (tool === 'arrow') drawArrow(pen, start.x, start.y, cur.x, cur.y);
  else if (tool === 'line') strokePath(pen, [start, cur]);
  else if (tool === 'freehand') strokePath(pen, points);
  else if (tool !== 'eraser') {
    // The tools for text and cropping get here too, and show a rectangle.
    outline(pen, tool === 'ellipse' ? 'ellipse' : 'rect', boxBetween(start, cur));
    pen.stroke();
  }
}

/** Darkens everything outside the selected part and shows its size. */
function paintCrop(pen: Pen, crop: Box, color: string, width: number, height: number): void {
  const { x, y, w, h } = crop;
  pen.fillStyle = 'rgba(0,0,0,0.45)';
  // The bands above and below take the full width, those beside only the height of the crop. So
  // none overlap, which would darken the translucent black twice.
  pen.fillRect(0, 0, width, y);
  pen.fillRect(0, y + h, width, height - y - h);
  pen.fillRect(0, y, x, h);
  pen.fillRect(x + w, y, width - x - w, h);
  stroked(pen, { color, width: 2 }, () => pen.strokeRect(x, y, w, h));

  const label = `${Math.round(w)} × ${Math.round(h)}`;
  // The label reaches 12 pixels above its baseline, so it needs 20 above the crop. With `y` = 50
  // the baseline is 46; with `y` = 10 and `h` = 100 it moves below, to 124.
  const baseline = y < 20 ? y + h + 14 : y - 4;
  pen.font = '12px "宋体"';
  // The width depends on the font, which must be set before. It aligns the label with the right
  // edge of the crop.
  const room = pen.measureText(label).width;
  pen.fillStyle = 'rgba(0,0,0,0.7)';
  pen.fillRect(x + w - room - 6, baseline - 12, room + 4, 16);
  pen.fillStyle = '#fff';
  pen.fillText(label, x + w - room - 4, baseline);
}
