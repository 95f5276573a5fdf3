/*
 * Renders the floating palette with the tools, colors, line and font settings and actions of a
 * drawing. Each section reads its values through `useDrawing` and writes back with `drawing.set`
 * or `chooseTool`, so the drawing holds the settings and the panel keeps only its own position.
 * Undo goes directly to the drawing, while clearing, copying, saving and closing are left to the
 * parent's callbacks. `FloatingPanel` tracks a drag in refs and stores the position when the
 * pointer goes up.
 */
import { type CSSProperties, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { CloseIcon, CopyIcon, SaveIcon } from '../../ui/icons';
import type { Drawing, Tool } from './drawing';
import { clampPanelPos, readPanelPos, storePanelPos } from './panelPosition';
import type { Point, TextFont } from './shapes';
import { TOOL_ICONS, UndoIcon } from './toolIcons';
import { useDrawing } from './useDrawing';

/**
 * The buttons appear in this order. `crop` is missing here because its button stands among the
 * actions.
 */
const TOOLS: readonly (readonly [Tool, string])[] = [
  ['arrow', '箭头'],
  ['line', '直线'],
  ['freehand', '手绘'],
  ['rect', '矩形'],
  ['ellipse', '圆形'],
  ['text', '文字'],
  ['eraser', '擦除'],
];

/** Shown in two rows. */
const PRESET_COLORS = (
  '#000000 #FFFFFF #404040 #808080 #C0C0C0 #FF0000 #FF8000 #FFFF00 ' +
  '#00CC00 #0080FF #0000FF #8000FF #FFC0CB #00FFFF #FF00FF #FFC800'
).split(' ');

/**
 * Each name is both the label and the value of its option, and goes unchanged into `font.family`.
 */
const FONTS = '宋体,黑体,楷体,仿宋,微软雅黑,Arial,Times New Roman,Courier New'.split(',');
/**
 * The drawing starts with size 20, which must stay in this list, or the select has no option that
 * matches its value.
 */
const SIZES = [8, 10, 12, 14, 16, 18, 20, 24, 28, 32, 36, 48, 72];
const WIDTHS = Array.from({ length: 20 }, (_, i) => i + 1);

const IS_MAC = /Mac|iPhone|iPad/.test(navigator.userAgent);
const MOD_KEY = IS_MAC ? '⌘' : 'Ctrl+';

/**
 * Tools without an entry show `USUAL_HINT`.
 */
const HINTS: Partial<Record<Tool, string>> = {
  crop: '拖拽选区后保存截图，Esc 退出',
  text: '单击放置文字；双击已有文字可重新编辑',
};
const USUAL_HINT = '双击图形选中后按住拖动 · 右键=撤销 · Cmd/Ctrl+S 保存';

/**
 * `onClear` is disabled while there are no shapes; the other callbacks can be called at any time.
 */
interface ToolPanelProps {
  drawing: Drawing;
  onClear: () => void;
  onCopy: () => void;
  onSave: () => void;
  onClose: () => void;
}

export function ToolPanel({ drawing, onClear, onCopy, onSave, onClose }: ToolPanelProps) {
  const tool = useDrawing(drawing, (state) => state.tool);
  const isEmpty = useDrawing(drawing, ({ shapes }) => shapes.length === 0);
  const isCropped = useDrawing(drawing, ({ cropRect }) => cropRect !== null);
  // A plain function rather than a component, because it serves both the list of tools and the
  // single crop button. The key is needed only in the list.
  const toolButton = ([key, label]: readonly [Tool, string]) => {
    // JSX takes a name as a component only if it starts with a capital letter.
    const Icon = TOOL_ICONS[key];
    return (
      <button
        key={key}
        type="button"
        className="btn"
        aria-pressed={key === tool}
        onClick={() => drawing.chooseTool(key)}
      >
        <Icon />
        {label}
      </button>
    );
  };
  return (
    <FloatingPanel>
      <h3>工具</h3>
      <div className="draw-grid">{TOOLS.map(toolButton)}</div>
      <h3>颜色</h3>
      <Colors drawing={drawing} />
      <h3>线条</h3>
      <LineSettings drawing={drawing} />
      <h3>字体（文字）</h3>
      <FontSettings drawing={drawing} />
      <h3>操作</h3>
      <div className="draw-grid">
        <Tip label={`撤销（${MOD_KEY}Z）`}>
          <button type="button" className="btn" disabled={isEmpty} onClick={drawing.undo}>
            <UndoIcon />
            撤销
          </button>
        </Tip>
        <Tip label="清除（Esc）">
          <button type="button" className="btn" disabled={isEmpty} onClick={onClear}>
            <CloseIcon />
            清除
          </button>
        </Tip>
        {toolButton(['crop', '裁剪'])}
        <Tip label={`复制（${MOD_KEY}C）`}>
          <button type="button" className="btn" onClick={onCopy}>
            <CopyIcon />
            复制
          </button>
        </Tip>
        <Tip label={`保存（${MOD_KEY}S）`} wide>
          <button type="button" className="btn" onClick={onSave}>
            <SaveIcon />
            {isCropped ? '保存截图' : '保存屏幕'}
          </button>
        </Tip>
      </div>
      <p className="hint">{HINTS[tool] ?? USUAL_HINT}</p>
      <button type="button" className="btn" onClick={onClose}>
        <CloseIcon />
        关闭画板
      </button>
    </FloatingPanel>
  );
}

/** A panel above everything on the page. The user can drag it by its head. */
function FloatingPanel({ children }: { children: ReactNode }) {
  const panel = useRef<HTMLDivElement>(null);
  // `readPanelPos` is passed without a call, so React runs it only for the first render.
  const [position, setPosition] = useState(readPanelPos);
  // Where the pointer holds the panel, measured from the panel's top left corner; null when no
  // drag is going on.
  const grip = useRef<Point | null>(null);
  /** The position of the drag. The last render may be later than the end of the drag. */
  const latest = useRef(position);
  // An element with the `popover` attribute stays hidden until this call, which puts it in the top
  // layer. As a manual popover, it is not closed by Escape or a click outside.
  useLayoutEffect(() => panel.current?.showPopover(), []);
  // Null until there is a position; the panel then gets neither the variables nor the `draw-moved`
  // class.
  const moved = position && { '--x': `${position.x}px`, '--y': `${position.y}px` };
  return (
    <div
      ref={panel}
      className={moved ? 'pop draw-panel draw-moved' : 'pop draw-panel'}
      role="toolbar"
      aria-label="画板"
      popover="manual"
      style={moved as CSSProperties}
    >
      <header
        title="按住拖动"
        onPointerDown={(event) => {
          // With the capture, the head keeps getting the moves and the release even if a fast
          // pointer leaves it.
          event.currentTarget.setPointerCapture(event.pointerId);
          const { left, top } = panel.current!.getBoundingClientRect();
          // For a panel at x = 100 that is pressed at 130, the grip is 30. A move to 180 then puts
          // the corner at 150, so the panel doesn't jump under the pointer.
          grip.current = { x: event.clientX - left, y: event.clientY - top };
        }}
        onPointerMove={({ clientX, clientY }) => {
          // Moves also arrive when the pointer just passes over the head.
          if (!grip.current) return;
          const corner = { x: clientX - grip.current.x, y: clientY - grip.current.y };
          // The ref is set together with the state, so that `onPointerUp` stores this position
          // even if React has not rendered it yet.
          latest.current = clampPanelPos(corner, panel.current!.offsetWidth);
          setPosition(latest.current);
        }}
        onPointerUp={() => {
          // Null if the panel has no stored position and was never dragged, so a mere click on the
          // head stores nothing. A cancelled drag isn't stored either, though the panel stays
          // where it was moved.
          if (latest.current) storePanelPos(latest.current);
          grip.current = null;
        }}
        onPointerCancel={() => (grip.current = null)}
      >
        <b>画板</b>
        <small>⠿ 拖动</small>
      </header>
      <div className="draw-tools">{children}</div>
    </div>
  );
}

interface TipProps {
  label: string;
  /** Spans both columns. */
  wide?: boolean;
  children: ReactNode;
}

/** Shows a tooltip above its children on hover and keyboard focus. */
function Tip({ label, wide, children }: TipProps) {
  // The label is always in the page, so showing and hiding it is left to the style sheet.
  return (
    <span className={wide ? 'draw-tip draw-wide' : 'draw-tip'}>
      {children}
      <span className="pop" role="tooltip">
        {label}
      </span>
    </span>
  );
}

function Colors({ drawing }: { drawing: Drawing }) {
  const color = useDrawing(drawing, (state) => state.color);
  // The color input reports lowercase values such as `#ff8000`. Uppercase makes them equal to the
  // presets, so the matching swatch appears pressed.
  const choose = (next: string) => drawing.set({ color: next.toUpperCase() });
  return (
    <>
      <Tip label="当前颜色 / 点击自定义选色" wide>
        <input
          type="color"
          aria-label="当前颜色"
          value={color}
          onChange={(event) => choose(event.target.value)}
        />
      </Tip>
      <div className="draw-colors">
        {PRESET_COLORS.map((preset) => (
          <button
            key={preset}
            type="button"
            title={preset}
            aria-label={preset}
            aria-pressed={preset === color}
            style={{ '--swatch': preset } as CSSProperties}
            onClick={() => choose(preset)}
          />
        ))}
      </div>
    </>
  );
}

function LineSettings({ drawing }: { drawing: Drawing }) {
  // A select reports its value as a string, so the handler turns it into a number before it
  // reaches the state.
  const width = useDrawing(drawing, (state) => state.width);
  const filled = useDrawing(drawing, (state) => state.filled);
  return (
    <div className="draw-row">
      <label>
        粗细
        <select
          className="field"
          value={width}
          onChange={(event) => drawing.set({ width: Number(event.target.value) })}
        >
          {WIDTHS.map((each) => (
            <option key={each} value={each}>
              {each}px
            </option>
          ))}
        </select>
      </label>
      <label>
        <input
          type="checkbox"
          checked={filled}
          onChange={(event) => drawing.set({ filled: event.target.checked })}
        />
        填充
      </label>
    </div>
  );
}

function FontSettings({ drawing }: { drawing: Drawing }) {
  const font = useDrawing(drawing, (state) => state.font);
  // Builds a new font object instead of changing the current one, because texts already drawn hold
  // a reference to the font they were made with.
  const change = (part: Partial<TextFont>) => drawing.set({ font: { ...font, ...part } });
  return (
    <>
      <select
        className="field"
        aria-label="字体"
        value={font.family}
        onChange={(event) => change({ family: event.target.value })}
      >
        {FONTS.map((family) => (
          <option key={family}>{family}</option>
        ))}
      </select>
      <div className="draw-row">
        <select
          className="field"
          aria-label="字号"
          value={font.size}
          onChange={(event) => change({ size: Number(event.target.value) })}
        >
          {SIZES.map((size) => (
            <option key={size}>{size}</option>
          ))}
        </select>
        <label>
          <input
            type="checkbox"
            checked={font.bold}
            onChange={(event) => change({ bold: event.target.checked })}
          />
          粗体
        </label>
      </div>
    </>
  );
}
