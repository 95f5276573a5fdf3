import {
  type KeyboardEvent,
  type RefObject,
  useCallback,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { cleanTyped, nearestOption, optionAt, type WheelFieldProps } from './wheel';

interface WheelListProps extends WheelFieldProps {
  field: RefObject<HTMLDivElement | null>;
  initialText: string;
  /** Called with the chosen option, which may be the current one. */
  onMove: (option: string) => void;
  onClose: () => void;
}

const GAP = 3;
const EDGE = 8;
const STEPS: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 };

/**
 * The open list of a field, in the browser's top layer, where it follows the field. It closes when
 * its text box loses the focus, and then picks the option that matches the typed text.
 */
export function WheelList(props: WheelListProps) {
  const { field, value, options, suffix = '', labelOf = String, allowNegative = false } = props;
  const [text, setText] = useState(props.initialText);
  const pop = useRef<HTMLDivElement>(null);
  const box = useRef<HTMLInputElement>(null);
  const list = useRef<HTMLDivElement>(null);
  const isSettled = useRef(false);
  const match = nearestOption(options, cleanTyped(text, allowNegative));

  const place = useCallback(() => {
    const anchor = field.current?.getBoundingClientRect();
    const element = pop.current;
    if (!anchor || !element) return;
    element.style.minWidth = `${anchor.width}px`;
    const { width, height } = element.getBoundingClientRect();
    const fitsBelow = anchor.bottom + GAP + height <= window.innerHeight - EDGE;
    const top = fitsBelow ? anchor.bottom + GAP : Math.max(EDGE, anchor.top - GAP - height);
    const left = Math.min(anchor.left, window.innerWidth - EDGE - width);
    Object.assign(element.style, { top: `${top}px`, left: `${left}px` });
  }, [field]);

  useLayoutEffect(() => {
    pop.current?.showPopover();
    place();
    box.current?.focus({ preventScroll: true });
    box.current?.setSelectionRange(9, 9);
  }, [place]);

  useLayoutEffect(() => {
    const frame = list.current;
    const row =
      frame?.querySelector<HTMLElement>('[data-match]') ??
      frame?.querySelector<HTMLElement>('[aria-selected=true]');
    if (frame && row) frame.scrollTop = row.offsetTop - (frame.clientHeight - row.offsetHeight) / 2;
  }, [match]);

  /** Closes the list by moving the focus back to the field. `onBlur` then picks nothing. */
  const settle = useCallback(() => {
    isSettled.current = true;
    field.current?.focus({ preventScroll: true });
  }, [field]);

  // These don't take the focus from the text box, so they are handled here.
  useEffect(() => {
    const onPress = (event: Event) => {
      if (pop.current?.contains(event.target as Node)) return;
      field.current?.focus({ preventScroll: true });
      // A press beside the dialog closes only the list, not the dialog.
      if (event.target instanceof HTMLDialogElement) event.preventDefault();
    };
    window.addEventListener('pointerdown', onPress, true);
    window.addEventListener('scroll', place, true);
    window.addEventListener('resize', settle);
    return () => {
      window.removeEventListener('pointerdown', onPress, true);
      window.removeEventListener('scroll', place, true);
      window.removeEventListener('resize', settle);
    };
  }, [field, place, settle]);

  const onBlur = () => {
    // The whole window has lost the focus, and the text box still has it within the page.
    if (document.activeElement === box.current) return;
    if (match !== undefined && !isSettled.current) props.onMove(match);
    props.onClose();
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.nativeEvent.isComposing) return;
    const steps = STEPS[event.key];
    if (steps !== undefined) setText(optionAt(options, match ?? value, steps));
    else if (event.key === 'Enter') field.current?.focus({ preventScroll: true });
    else if (event.key === 'Escape') settle();
    else return;
    event.preventDefault();
    event.stopPropagation();
  };

  return (
    <div
      ref={pop}
      className="pop wheel-pop"
      popover="manual"
      onMouseDown={(event) => {
        if (event.target !== box.current) event.preventDefault();
      }}
    >
      <input
        ref={box}
        className="field"
        inputMode="numeric"
        autoComplete="off"
        placeholder={`手填${suffix}`}
        aria-label={`手填${suffix}`}
        value={text}
        onChange={(event) => {
          const { value: raw } = event.target;
          const isComposing = (event.nativeEvent as InputEvent).isComposing;
          setText(isComposing ? raw : cleanTyped(raw, allowNegative));
        }}
        onCompositionEnd={(event) => setText(cleanTyped(event.currentTarget.value, allowNegative))}
        onKeyDown={onKeyDown}
        onBlur={onBlur}
      />
      <div ref={list} className="wheel-options" role="listbox" tabIndex={-1}>
        {options.map((option) => (
          <div
            key={option}
            className="wheel-option"
            role="option"
            aria-selected={option === value}
            data-match={option === match || undefined}
            onClick={() => {
              props.onChange(option);
              settle();
            }}
          >
            {labelOf(option) + suffix}
          </div>
        ))}
      </div>
    </div>
  );
}
