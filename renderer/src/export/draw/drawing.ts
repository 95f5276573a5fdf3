import { createStore, type Store } from '../../app/store';
import type { BoardLayout } from './boardLayout';
import { createKeeper } from './keepToBoard';
import {
  type Box,
  boundsOf,
  boxBetween,
  carriedBox,
  carriedShape,
  distance,
  type DrawingShape,
  hitTest,
  movedBy,
  type Point,
  startOf,
  type TextFont,
  type TextShape,
} from './shapes';

export type Tool = 'arrow' | 'line' | 'freehand' | 'rect' | 'ellipse' | 'text' | 'eraser' | 'crop';

interface Drag {
  start: Point;
  cur: Point;
  /** The points of a freehand line. */
  points: Point[];
  /** The greatest distance of the pointer from the start. */
  max: number;
}

/** Settings for new shapes; existing ones keep theirs. */
export interface Pen {
  tool: Tool;
  color: string;
  width: number;
  filled: boolean;
  font: TextFont;
}

export interface DrawingState extends Pen {
  /** The width of the canvas in pixels. */
  room: number;
  shapes: readonly DrawingShape[];
  /** The selected part for 保存截图. */
  cropRect: Box | null;
  /** Position of the open text box. */
  textInput: Point | null;
  textValue: string;
  /** Index of the text that the box changes; null for a new one. */
  editIndex: number | null;
  /** Index of the selected shape. */
  moveSel: number | null;
  /** True while the pointer is on the selected shape. */
  hoverSel: boolean;
  /** The shape that is being drawn. */
  drag: Drag | null;
}

/**
 * The shapes that are drawn over a board, and the handlers for the pointer. `DrawingPalette` shows
 * them.
 */
export interface Drawing extends Store<DrawingState> {
  /**
   * Returns true if the canvas should follow the pointer beyond its edges. `time` is the event's
   * time stamp, because a busy page gets the event late.
   */
  press: (p: Point, time?: number) => boolean;
  move: (p: Point) => void;
  release: (time?: number) => void;
  /** Called when the system cancels the pointer. */
  cancel: () => void;
  /** Moves all shapes to the board's new layout. */
  follow: (board: BoardLayout) => void;
  chooseTool: (tool: Tool) => void;
  takePen: (pen: Pen) => void;
  /** Removes the newest shape, but not a text that is being changed. */
  undo: () => void;
  clear: () => void;
  /** Called after the selected part was saved. */
  endCrop: () => void;
  commitText: () => void;
  cancelText: () => void;
  /** Cancels the next thing that Escape should end. Returns false if only the shapes are left. */
  stepBack: () => boolean;
  /** Cancels a click of the text tool that is still waiting for a second one. */
  end: () => void;
}

const INITIAL: DrawingState = {
  room: Infinity,
  tool: 'arrow',
  color: '#FF0000',
  width: 3,
  filled: false,
  font: { family: '宋体', size: 20, bold: false },
  shapes: [],
  cropRect: null,
  textInput: null,
  textValue: '',
  editIndex: null,
  moveSel: null,
  hoverSel: false,
  drag: null,
};

/** A shorter drag counts as a click. */
const DRAG_MIN = 8;
const CROP_MIN = 5;
const DOUBLE_CLICK_MS = 500;
const DOUBLE_CLICK_REACH = 8;
/**
 * With the text tool, a click on a text may be the first half of a double click, so it waits this
 * long.
 */
const TEXT_WAIT_MS = 350;

const NO_TEXT = { textInput: null, textValue: '', editIndex: null };

export function createDrawing(): Drawing {
  const store = createStore(INITIAL, (next) => next);
  const { get, set } = store;
  let moving: { index: number; anchor: Point; orig: DrawingShape } | null = null;
  let pressed: { p: Point; hit: number } | null = null;
  let lastClick: { time: number; p: Point; hit: number } | null = null;
  let pendingText: ReturnType<typeof setTimeout> | undefined;
  let board: BoardLayout | undefined;
  const keepShape = createKeeper(placeOfShape, carriedShape);
  const keepCrop = createKeeper(
    (crop: Box) => ({ start: crop, bounds: crop, isFrame: true }),
    (crop, carry, now) => partWithin(carriedBox(crop, carry), now),
  );

  const dropPendingText = () => clearTimeout(pendingText);

  /** Removes a shape and adjusts `editIndex` if the edited text moves down in the list. */
  function remove(index: number): void {
    const { shapes, editIndex } = get();
    if (index < 0) return set({ moveSel: null });
    const isShifted = editIndex !== null && index < editIndex;
    set({
      shapes: shapes.toSpliced(index, 1),
      moveSel: null,
      ...(isShifted && { editIndex: editIndex - 1 }),
    });
    if (moving && index <= moving.index) moving = null;
  }
  const eraseAt = (p: Point) => remove(hitTest(get().shapes, p));

  function startMove(index: number, p: Point): boolean {
    const orig = get().shapes[index];
    if (orig) moving = { index, anchor: p, orig };
    return true;
  }
  function startDrag(p: Point): boolean {
    set({ drag: { start: p, cur: p, points: [p], max: 0 } });
    return true;
  }
  const recordClick = (time: number) => {
    lastClick = pressed && { time, ...pressed };
  };
  const openText = (at: Point) => set({ ...NO_TEXT, textInput: at });
  /** Moves a new text so that all of it is visible, because the user cannot move texts. */
  const seenWhole = (text: TextShape): TextShape => ({
    ...text,
    x1: Math.max(0, Math.min(text.x1, get().room - boundsOf(text).w)),
    y1: Math.max(text.y1, text.font.size),
  });

  function isDoubleClick(p: Point, hit: number, time: number): boolean {
    const first = lastClick;
    lastClick = null;
    return (
      first !== null &&
      time - first.time <= DOUBLE_CLICK_MS &&
      distance(p, first.p) <= DOUBLE_CLICK_REACH &&
      first.hit >= 0 &&
      hit >= 0
    );
  }

  const drawing: Drawing = {
    ...store,

    press(p, time = performance.now()) {
      const { tool, shapes, moveSel } = get();
      pressed = { p, hit: -1 };
      if (tool === 'eraser') {
        eraseAt(p);
        return startDrag(p);
      }
      const hit = tool === 'crop' ? -1 : hitTest(shapes, p);
      const shape = shapes[hit];
      pressed = { p, hit };
      if (isDoubleClick(p, hit, time) && shape) {
        if (shape.type === 'text') {
          dropPendingText();
          const { x1, y1, text } = shape;
          const at = { x: x1, y: y1 };
          set({ moveSel: null, editIndex: hit, textInput: at, textValue: text });
          return false;
        }
        set({ moveSel: hit });
        return startMove(hit, p);
      }
      if (shape && hit === moveSel) return startMove(hit, p);
      set({ moveSel: null });
      if (tool !== 'text') return startDrag(p);
      dropPendingText();
      if (shape?.type === 'text') pendingText = setTimeout(() => openText(p), TEXT_WAIT_MS);
      else openText(p);
      return false;
    },

    move(p) {
      const { drag, tool, shapes, moveSel, hoverSel } = get();
      if (moving) {
        const { index, anchor, orig } = moving;
        const moved = movedBy(orig, p.x - anchor.x, p.y - anchor.y);
        set({ shapes: shapes.with(index, moved) });
      } else if (drag && tool === 'eraser') {
        eraseAt(p);
      } else if (drag) {
        // The list is changed in place, because copying a long line at each step would cost more
        // than drawing it.
        if (tool === 'freehand') drag.points.push(p);
        set({ drag: { ...drag, cur: p, max: Math.max(drag.max, distance(drag.start, p)) } });
      } else {
        const isOver = moveSel !== null && hitTest(shapes, p) === moveSel;
        if (isOver !== hoverSel) set({ hoverSel: isOver });
      }
    },

    release(time = performance.now()) {
      if (moving) {
        moving = null;
        return;
      }
      const { drag, tool, shapes, cropRect } = get();
      if (!drag) return recordClick(time);
      if (tool === 'eraser') return set({ drag: null });
      if (tool === 'crop') {
        const isChosen = drag.max >= CROP_MIN;
        return set({
          drag: null,
          cropRect: isChosen ? boxBetween(drag.start, drag.cur) : cropRect,
        });
      }
      const made = drag.max >= DRAG_MIN ? shapeOf(get(), drag) : undefined;
      if (made) lastClick = null;
      else recordClick(time);
      set({ drag: null, ...(made && { shapes: [...shapes, made] }) });
    },

    cancel() {
      moving = pressed = lastClick = null;
      dropPendingText();
      set({ drag: null });
    },

    follow(now) {
      const last = board ?? now;
      board = now;
      const { shapes, cropRect } = get();
      const crop = cropRect && keepCrop(cropRect, last, now);
      set({
        room: now.width,
        shapes: shapes.map((shape) => keepShape(shape, last, now)),
        // A part without an area can't be saved as a picture.
        cropRect: crop && crop.w >= 1 && crop.h >= 1 ? crop : null,
      });
    },

    chooseTool(tool) {
      drawing.commitText();
      set({ tool, moveSel: null, ...(tool !== 'crop' && { cropRect: null }) });
    },

    takePen({ tool, color, width, filled, font }) {
      if (tool !== get().tool) drawing.chooseTool(tool);
      set({ color, width, filled, font });
    },

    undo() {
      const { shapes, editIndex } = get();
      const last = shapes.length - 1;
      remove(last === editIndex ? last - 1 : last);
    },

    clear() {
      moving = null;
      set({ shapes: [], cropRect: null, moveSel: null });
    },

    endCrop: () => set({ cropRect: null, tool: 'arrow' }),

    commitText() {
      const { textInput, textValue: text, editIndex, shapes, color, font } = get();
      drawing.cancelText();
      if (!textInput || !text.trim()) return;
      const edited = editIndex === null ? undefined : shapes[editIndex];
      if (edited?.type === 'text') {
        set({ shapes: shapes.with(editIndex!, seenWhole({ ...edited, text })) });
      } else {
        const { x, y } = textInput;
        const typed = seenWhole({ type: 'text', x1: x, y1: y, text, color, font });
        set({ shapes: [...shapes, typed] });
      }
    },

    cancelText() {
      dropPendingText();
      set(NO_TEXT);
    },

    stepBack() {
      const { textInput, tool, moveSel } = get();
      dropPendingText();
      if (textInput) drawing.cancelText();
      else if (tool === 'crop') drawing.endCrop();
      else if (moveSel !== null) set({ moveSel: null });
      else return false;
      return true;
    },

    end: dropPendingText,
  };
  return drawing;
}

const placeOfShape = (shape: DrawingShape) => ({
  start: startOf(shape),
  bounds: boundsOf(shape),
  isFrame: ['rect', 'ellipse', 'freehand'].includes(shape.type),
});

/** Limits the selected part to the board. */
function partWithin({ x, y, w, h }: Box, { width, height }: BoardLayout): Box {
  const [left, top] = [Math.max(0, x), Math.max(0, y)];
  return { x: left, y: top, w: Math.min(width, x + w) - left, h: Math.min(height, y + h) - top };
}

function shapeOf(state: DrawingState, { start, cur, points }: Drag): DrawingShape | undefined {
  const { tool, color, width, filled } = state;
  if (tool === 'freehand') return { type: tool, points, color, width };
  if (tool === 'text' || tool === 'eraser' || tool === 'crop') return undefined;
  return { type: tool, x1: start.x, y1: start.y, x2: cur.x, y2: cur.y, color, width, filled };
}
