import { PICTURE_DENSITY } from '@vondrel/bridge';
import { type PointerEvent, useEffect, useRef } from 'react';
import type { Drawing, DrawingState } from './drawing';
import { paint } from './paint';
import { useDrawing } from './useDrawing';

export function DrawingCanvas({ drawing }: { drawing: Drawing }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const cursor = useDrawing(drawing, cursorOf);
  const isTyping = useDrawing(drawing, ({ textInput }) => textInput !== null);
  useEffect(() => keepPainted(canvas.current!, drawing), [drawing]);

  /** The steps that the pointer took since the last frame, in pixels of the canvas. */
  const pointsOf = ({ nativeEvent }: PointerEvent) => {
    const { left, top, width, height } = canvas.current!.getBoundingClientRect();
    const steps = nativeEvent.getCoalescedEvents();
    const points = (steps.length > 0 ? steps : [nativeEvent]).map(({ clientX, clientY }) => ({
      x: clientX - left,
      y: clientY - top,
    }));
    if (drawing.get().tool !== 'crop') return points;
    // The picture ends where the board does: beyond the window there is nothing to take.
    return points.map(({ x, y }) => ({ x: within(x, width), y: within(y, height) }));
  };
  return (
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
      // The text box that the press may have opened keeps the focus.
      onMouseDown={(event) => drawing.get().tool === 'text' && event.preventDefault()}
      onContextMenu={(event) => {
        event.preventDefault();
        drawing.undo();
      }}
    />
  );
}

const within = (value: number, end: number) => Math.min(end, Math.max(0, value));

const cursorOf = ({ tool, hoverSel }: DrawingState) =>
  hoverSel ? 'move' : tool === 'text' ? 'text' : 'crosshair';

/** Paints at most once a frame, as fine as pictures of the board are; answers how to end. */
function keepPainted(canvas: HTMLCanvasElement, drawing: Drawing): () => void {
  const pen = canvas.getContext('2d');
  if (!pen) return () => {};
  let frame = 0;
  const draw = () => {
    const { clientWidth, clientHeight, width } = canvas;
    const scale = width / clientWidth;
    pen.setTransform(scale, 0, 0, scale, 0, 0);
    paint(pen, drawing.get(), clientWidth, clientHeight);
    frame = 0;
  };
  const observer = new ResizeObserver(([entry]) => {
    const [size] = entry?.devicePixelContentBoxSize ?? [];
    if (!size) return;
    const finer = Math.max(1, PICTURE_DENSITY / devicePixelRatio);
    // That empties it, so that it is painted before anybody sees it.
    canvas.width = size.inlineSize * finer;
    canvas.height = size.blockSize * finer;
    drawing.set({ room: canvas.clientWidth });
    draw();
  });
  observer.observe(canvas, { box: 'device-pixel-content-box' });
  const end = drawing.subscribe(() => {
    frame ||= requestAnimationFrame(draw);
  });
  return () => {
    end();
    observer.disconnect();
    cancelAnimationFrame(frame);
  };
}
