/*
 * Shows a text input over the canvas while the drawing has a `textInput` position. Typed text goes
 * straight into the drawing's `textValue`, and Enter or a loss of focus calls `commitText`, which
 * also clears the position and so closes the box.
 */
import { useLayoutEffect, useRef } from 'react';
import type { Drawing } from './drawing';
import { useDrawing } from './useDrawing';

/** The text box of the text tool, for a new text or for changing one. */
export function TextBox({ drawing }: { drawing: Drawing }) {
  const at = useDrawing(drawing, ({ textInput }) => textInput);
  // The key contains the position, so a box opened elsewhere is a new element that gets placed and
  // focused again.
  return at && <OpenTextBox key={`${at.x} ${at.y}`} drawing={drawing} x={at.x} y={at.y} />;
}

const BOX_WIDTH = 210;

function OpenTextBox({ drawing, x, y }: { drawing: Drawing; x: number; y: number }) {
  const value = useDrawing(drawing, ({ textValue }) => textValue);
  const font = useDrawing(drawing, (state) => state.font);
  const color = useDrawing(drawing, (state) => state.color);
  const input = useRef<HTMLInputElement>(null);
  useLayoutEffect(() => {
    // Runs before the browser paints, so the box never shows at a wrong place. With 800 pixels of
    // room, a text at x = 700 gets its box at 590. Without an offset parent, the room is infinite
    // and x stays.
    const element = input.current!;
    const room = element.offsetParent?.clientWidth ?? Infinity;
    element.style.left = `${Math.min(x, room - BOX_WIDTH)}px`;
    element.focus();
  }, [x]);
  return (
    <input
      ref={input}
      className="drawing-text"
      aria-label="标注文字"
      value={value}
      style={{
        top: Math.max(4, y - font.size - 2),
        fontFamily: `"${font.family}"`,
        fontSize: font.size,
        fontWeight: font.bold ? 700 : 400,
        color,
      }}
      onChange={(event) => drawing.set({ textValue: event.target.value })}
      onMouseDown={(event) => event.preventDefault()}
      onKeyDown={(event) => {
        // An Enter that confirms an input method's candidate must not commit the text.
        if (event.key === 'Enter' && !event.nativeEvent.isComposing) drawing.commitText();
      }}
      onBlur={drawing.commitText}
    />
  );
}
