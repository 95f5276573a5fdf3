import {
  type KeyboardEvent,
  type PointerEvent,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { tellEntry } from '../../ui/useEntries';
import { draggedTo, isDrag, optionAt, turnCounter, type WheelFieldProps } from './wheel';
import { WheelList } from './WheelList';
import './WheelField.css';

const KEY_STEPS: Readonly<Record<string, number>> = {
  ArrowDown: 1,
  ArrowUp: -1,
  PageDown: 10,
  PageUp: -10,
  End: Number.POSITIVE_INFINITY,
  Home: Number.NEGATIVE_INFINITY,
};

/**
 * A field for a number. The user can turn the mouse wheel, drag up and down, use the keys, or type
 * into the list.
 */
export function WheelField(props: WheelFieldProps) {
  const { value, options, suffix = '', labelOf = String, allowNegative, width = 72, name } = props;
  const field = useRef<HTMLDivElement>(null);
  const press = useRef<{ y: number; start: string; dragged: boolean } | null>(null);
  /** Where the pointer came from; null while it is elsewhere. */
  const cameFrom = useRef<{ x: number; y: number } | null>(null);
  /**
   * The wheel changes the field if the pointer was moved onto it, or was there when it got the focus.
   * False if the field has only scrolled under the pointer, which trembles when the wheel turns.
   */
  const isPointedAt = useRef(false);
  /** The initial text of the open list; null while it is closed. */
  const [typed, setTyped] = useState<string | null>(null);

  const choose = (option: string) => {
    props.onChange(option);
    tellEntry(field.current);
  };
  const move = (option: string) => {
    if (option !== value) choose(option);
  };
  const turn = useEffectEvent((steps: number) => move(optionAt(options, value, steps)));

  // React's wheel listeners are passive, so they cannot keep the dialog from scrolling.
  useEffect(() => {
    const element = field.current;
    const count = turnCounter();
    const onWheel = (event: WheelEvent) => {
      // The user is scrolling the dialog.
      if (!isPointedAt.current) return;
      event.preventDefault();
      const steps = count(event.deltaY, event.timeStamp);
      // Rendered at once, because the next turn starts from the new value.
      if (steps) flushSync(() => turn(steps));
    };
    element?.addEventListener('wheel', onWheel, { passive: false });
    return () => element?.removeEventListener('wheel', onWheel);
  }, []);

  const onPointerDown = (event: PointerEvent<HTMLDivElement>) => {
    if (event.button !== 0) return;
    event.currentTarget.setPointerCapture(event.pointerId);
    press.current = { y: event.clientY, start: value, dragged: false };
  };
  const onPointerMove = (event: PointerEvent) => {
    const { clientX: x, clientY: y, movementX, movementY } = event;
    const from = (cameFrom.current ??= { x: x - movementX, y: y - movementY });
    isPointedAt.current ||= isDrag(x - from.x) || isDrag(y - from.y);
    if (!press.current) return;
    const distance = y - press.current.y;
    press.current.dragged ||= isDrag(distance);
    move(draggedTo(options, press.current.start, distance));
  };
  const onPointerUp = () => {
    if (press.current && !press.current.dragged) setTyped('');
    press.current = null;
  };

  const onKeyDown = (event: KeyboardEvent) => {
    const { key, altKey, ctrlKey, metaKey } = event;
    if (ctrlKey || metaKey) return;
    const steps = altKey ? undefined : KEY_STEPS[key];
    if (steps !== undefined) move(optionAt(options, value, steps));
    else if (/^\d$/.test(key) || (key === '-' && allowNegative)) setTyped(key);
    else if (key === 'Enter' || key === ' ' || (altKey && key === 'ArrowDown')) setTyped('');
    else return;
    event.preventDefault();
  };

  return (
    <span className="wheel" style={{ width: `calc(${width}px * var(--fs))` }}>
      <div
        ref={field}
        className="field wheel-field"
        role="combobox"
        aria-label={name}
        aria-expanded={typed !== null}
        aria-haspopup="listbox"
        tabIndex={0}
        title="点击展开下拉 · 上下拖动/滚轮调节"
        onFocus={(event) => (isPointedAt.current ||= event.currentTarget.matches(':hover'))}
        onPointerDown={onPointerDown}
        onPointerMove={onPointerMove}
        onPointerUp={onPointerUp}
        onPointerLeave={() => {
          cameFrom.current = null;
          isPointedAt.current = false;
        }}
        onPointerCancel={() => (press.current = null)}
        onKeyDown={onKeyDown}
      >
        <span className="wheel-value">{labelOf(value) + suffix}</span>
      </div>
      {typed !== null && (
        <WheelList
          {...props}
          field={field}
          initialText={typed}
          onChange={choose}
          onMove={move}
          onClose={() => setTyped(null)}
        />
      )}
    </span>
  );
}
