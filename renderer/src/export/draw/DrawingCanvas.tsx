import { PICTURE_DENSITY } from '@vondrel/bridge';
import { type PointerEvent, useLayoutEffect, useRef, type WheelEvent } from 'react';
import { layoutOf } from './boardLayout';
import type { Drawing, DrawingState } from './drawing';
import { paint, paintShapes } from './paint';
import { boundsOf, type DrawingShape } from './shapes';
import { useDrawing } from './useDrawing';

export function DrawingCanvas({ drawing }: { drawing: Drawing }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const extent = useRef<HTMLElement>(null);
  const cursor = useDrawing(drawing, cursorOf);
  const isTyping = useDrawing(drawing, ({ textInput }) => textInput !== null);
  // A layout effect is cleaned up before the page shows another board, which this drawing must not
  // follow.
  useLayoutEffect(() => keepPainted(canvas.current!, extent.current!, drawing), [drawing]);

  /** All positions of the pointer since the last frame, in pixels of the canvas. */
  const pointsOf = ({ nativeEvent }: PointerEvent) => {
    const { left, top, width, height } = canvas.current!.getBoundingClientRect();
    const steps = nativeEvent.getCoalescedEvents();
    const points = (steps.length > 0 ? steps : [nativeEvent]).map(({ clientX, clientY }) => ({
      x: clientX - left,
      y: clientY - top,
    }));
    if (drawing.get().tool !== 'crop') return points;
    // The picture can't be larger than the board.
    return points.map(({ x, y }) => ({ x: within(x, width), y: within(y, height) }));
  };
  return (
    <>
      <canvas
        ref={canvas}
        style={{ cursor, pointerEvents: isTyping ? 'none' : 'auto' }}
        onPointerDown={(event) => {
          if (drawing.press(pointsOf(event).at(-1)!, event.timeStamp)) {
            event.currentTarget.setPointerCapture(event.pointerId);
          }
        }}
        onPointerMove={(event) => pointsOf(event).forEach(drawing.move)}
        onPointerUp={(event) => drawing.release(event.timeStamp)}
        onPointerCancel={drawing.cancel}
        // Keeps the focus in the text box that the press may have opened.
        onMouseDown={(event) => drawing.get().tool === 'text' && event.preventDefault()}
        onWheel={scrollUnder}
        onContextMenu={(event) => {
          event.preventDefault();
          drawing.undo();
        }}
      />
      <i ref={extent} className="drawing-extent" />
    </>
  );
}

/** Scrolls the board under the drawing; the drawing moves with it. */
function scrollUnder({ currentTarget, clientX, clientY, deltaY }: WheelEvent): void {
  const host = currentTarget.parentElement?.parentElement;
  document
    .elementsFromPoint(clientX, clientY)
    .find(
      (element) =>
        host?.contains(element) &&
        element.scrollHeight > element.clientHeight &&
        getComputedStyle(element).overflowY === 'auto',
    )
    ?.scrollBy({ top: deltaY });
}

const within = (value: number, end: number) => Math.min(end, Math.max(0, value));

const cursorOf = ({ tool, hoverSel }: DrawingState) =>
  hoverSel ? 'move' : tool === 'text' ? 'text' : 'crosshair';

/** Lines and arrow heads reach beyond the bounds of a shape. */
const STROKE_ROOM = 10;

/** Gives the element the place of all shapes together. */
function coverShapes({ style }: HTMLElement, shapes: readonly DrawingShape[]): void {
  const boxes = shapes.map(boundsOf).map(({ x, y, w, h }) => ({
    x: x - STROKE_ROOM,
    y: y - STROKE_ROOM,
    w: w + 2 * STROKE_ROOM,
    h: h + 2 * STROKE_ROOM,
  }));
  const [left, top] = [Math.min(...boxes.map(({ x }) => x)), Math.min(...boxes.map(({ y }) => y))];
  style.display = boxes.length > 0 ? 'block' : 'none';
  style.left = `${left}px`;
  style.top = `${top}px`;
  style.width = `${Math.max(...boxes.map(({ x, w }) => x + w)) - left}px`;
  style.height = `${Math.max(...boxes.map(({ y, h }) => y + h)) - top}px`;
}

/**
 * Paints at most once per frame, at the resolution of board pictures, and moves the shapes along
 * with the board. While a picture of the board is taken, only the shapes are painted, and `extent`
 * covers them. Returns a function that stops this.
 */
function keepPainted(canvas: HTMLCanvasElement, extent: HTMLElement, drawing: Drawing): () => void {
  const pen = canvas.getContext('2d');
  const layer = canvas.parentElement;
  const host = layer?.parentElement;
  if (!pen || !host) return () => {};
  let frame = 0;
  let isMoved = false;
  const draw = () => {
    const { clientWidth, clientHeight, width } = canvas;
    if (isMoved) drawing.follow(layoutOf(host));
    isMoved = false;
    const scale = width / clientWidth;
    pen.setTransform(scale, 0, 0, scale, 0, 0);
    if (document.documentElement.dataset['picture']) {
      const { shapes } = drawing.get();
      paintShapes(pen, shapes, clientWidth, clientHeight);
      coverShapes(extent, shapes);
    } else paint(pen, drawing.get(), clientWidth, clientHeight);
    cancelAnimationFrame(frame);
    frame = 0;
  };
  const drawSoon = () => {
    frame ||= requestAnimationFrame(draw);
  };
  const followSoon = () => {
    isMoved = true;
    drawSoon();
  };
  const sizes = new ResizeObserver(([entry]) => {
    const [size] = entry?.devicePixelContentBoxSize ?? [];
    if (!size) return;
    const finer = Math.max(1, PICTURE_DENSITY / devicePixelRatio);
    // Setting the size clears the canvas, so it is painted again at once.
    canvas.width = size.inlineSize * finer;
    canvas.height = size.blockSize * finer;
    isMoved = true;
    draw();
  });
  sizes.observe(canvas, { box: 'device-pixel-content-box' });
  // The board may need another frame for its new layout, or may scroll.
  const changes = new MutationObserver((records) => {
    if (records.some(({ target }) => !layer.contains(target))) followSoon();
  });
  // For a picture, the board may get another layout.
  changes.observe(document.documentElement, { attributeFilter: ['data-picture'] });
  changes.observe(host, { attributes: true, characterData: true, childList: true, subtree: true });
  host.addEventListener('scroll', followSoon, { capture: true, passive: true });
  const end = drawing.subscribe(drawSoon);
  return () => {
    end();
    sizes.disconnect();
    changes.disconnect();
    host.removeEventListener('scroll', followSoon, { capture: true });
    cancelAnimationFrame(frame);
  };
}
