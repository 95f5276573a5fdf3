import { errMsg } from '@vondrel/bridge';
import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { useDialog } from '../../ui/DialogProvider';
import { ofOneBoard, OtherBoardError } from '../picture/captureBoard';
import { unobstructed } from '../picture/unobstructed';
import type { BoardCaption } from '../share/caption';
import { captioned } from '../share/captioned';
import { createDrawing, type Drawing, type Pen } from './drawing';
import { DrawingCanvas } from './DrawingCanvas';
import { TextBox } from './TextBox';
import { ToolPanel } from './ToolPanel';
import type { Drawings } from './useDrawings';
import './drawing.css';

interface DrawingPaletteProps {
  /** Identifies the board that the drawing belongs to. */
  board: string;
  drawings: Drawings;
  /** The kind of board, for the names of saved pictures. */
  namePrefix: string;
  /** What belongs below a picture of the board. */
  caption: () => BoardCaption;
  onClose: () => void;
}

/**
 * Lets the user draw over the board and save what is visible as a picture. Fills its parent
 * element, which also holds the board. Each board keeps its own drawing until 画板 is closed; they
 * all share one pen.
 */
export function DrawingPalette({ board, drawings, ...props }: DrawingPaletteProps) {
  const pen = useRef<Pen>(null);
  if (!drawings.has(board)) drawings.set(board, createDrawing());
  return <BoardDrawing key={board} drawing={drawings.get(board)!} pen={pen} {...props} />;
}

interface BoardDrawingProps extends Omit<DrawingPaletteProps, 'board' | 'drawings'> {
  drawing: Drawing;
  /** The pen as the previous board's drawing left it. */
  pen: RefObject<Pen | null>;
}

function BoardDrawing({ drawing, pen, namePrefix, caption, onClose }: BoardDrawingProps) {
  const layer = useRef<HTMLDivElement>(null);
  const isBusy = useRef(false);
  const { alert, confirm } = useDialog();
  useLayoutEffect(() => {
    if (pen.current) drawing.takePen(pen.current);
    return () => {
      pen.current = drawing.get();
      drawing.end();
    };
  }, [drawing, pen]);

  const areaOf = () => {
    if (!layer.current) throw new OtherBoardError();
    const { x, y, width, height } = layer.current.getBoundingClientRect();
    return { x, y, width, height };
  };

  /** Takes the whole board with its caption. */
  async function take(): Promise<string> {
    const below = caption();
    const picture = await ofOneBoard(() =>
      unobstructed('drawing', () => desk.capture.capture(areaOf())),
    );
    if (!picture.ok) throw new Error(picture.error);
    return captioned(picture.dataUrl, below);
  }

  async function copyToClipboard(): Promise<void> {
    if (isBusy.current) return;
    isBusy.current = true;
    // After a keyboard shortcut, the text box may still be open.
    drawing.commitText();
    try {
      const copied = await desk.capture.copyImage(await take());
      if (!copied.ok) throw new Error(copied.error);
      await alert('盘面（含标注）已复制到剪贴板，可直接粘贴到聊天窗口或文档。', '已复制到剪贴板');
    } catch (failure) {
      await alert(errMsg(failure), '复制失败');
    } finally {
      isBusy.current = false;
    }
  }

  async function save(): Promise<void> {
    if (isBusy.current) return;
    isBusy.current = true;
    drawing.commitText();
    const { cropRect } = drawing.get();
    const crop = cropRect && {
      x: cropRect.x,
      y: cropRect.y,
      width: cropRect.w,
      height: cropRect.h,
    };
    try {
      const saved = crop
        ? await unobstructed('drawing', () => desk.capture.save({ ...areaOf(), namePrefix, crop }))
        : await desk.capture.saveData(await take(), namePrefix);
      if (saved.canceled) return;
      if (!saved.ok) throw new Error(saved.error);
      if (crop) drawing.endCrop();
    } catch (failure) {
      await alert(errMsg(failure), '保存失败');
    } finally {
      isBusy.current = false;
    }
  }

  async function clearAll(): Promise<void> {
    if (drawing.get().shapes.length === 0) return;
    if (await confirm('确定要清除所有标注吗？')) drawing.clear();
  }

  useKeys({
    s: () => void save(),
    z: drawing.undo,
    c: () => void copyToClipboard(),
    escape: () => drawing.stepBack() || void clearAll(),
  });
  return (
    <div className="drawing" ref={layer} data-plate-overlay>
      <DrawingCanvas drawing={drawing} />
      <TextBox drawing={drawing} />
      <ToolPanel
        drawing={drawing}
        onClear={() => void clearAll()}
        onCopy={() => void copyToClipboard()}
        onSave={() => void save()}
        onClose={onClose}
      />
    </div>
  );
}

type Shortcuts = Readonly<Record<'s' | 'z' | 'c' | 'escape', () => void>>;

/** True if the user types a note or a question beside the board, where Ctrl+Z undoes typing. */
const isTypedBeside = ({ target }: KeyboardEvent) =>
  target instanceof HTMLElement &&
  target.matches('textarea, input, [contenteditable]') &&
  !target.closest('.drawing');

const OPEN_ABOVE = ':modal, [role=dialog], :popover-open:not(.draw-panel)';

/**
 * Handles the shortcuts before the rest of the page, also while the user types text into the
 * drawing. Dialogs and popovers above the page keep their keys, and so do text fields beside the
 * board.
 */
function useKeys(shortcuts: Shortcuts): void {
  const press = useEffectEvent((event: KeyboardEvent) => {
    if (event.isComposing || document.querySelector(OPEN_ABOVE)) return;
    if (isTypedBeside(event)) return;
    const key = event.key.toLowerCase();
    const isCommand = event.ctrlKey || event.metaKey;
    if (!(key in shortcuts) || isCommand === (key === 'escape')) return;
    event.preventDefault();
    event.stopPropagation();
    if (!event.repeat || key === 'z') shortcuts[key as keyof Shortcuts]();
  });
  useEffect(() => {
    const hear = (event: KeyboardEvent) => press(event);
    window.addEventListener('keydown', hear, { capture: true });
    return () => window.removeEventListener('keydown', hear, { capture: true });
  }, []);
}
