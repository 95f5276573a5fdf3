import { useRef, useState } from 'react';
import { icon } from '../../ui/icons';
import { type Point, useDrag } from './useDrag';

const SIZE = 56;
/** Movement that still counts as a click, in pixels. */
const STILL = 5;

const BoardIcon = icon(
  <>
    <circle cx="8" cy="8" r="6" />
    <path d="M8 2v12M2 8h12" />
    <circle cx="8" cy="8" r="1" fill="currentColor" />
  </>,
);

interface LauncherProps {
  label?: string;
  zIndex: number;
  position: Point | null;
  onMove: (position: Point) => void;
  onOpen: () => void;
}

/** A minimised pane: a round button that opens it again. The user can drag it out of the way. */
export function Launcher(props: LauncherProps) {
  const { label = '展开命盘', zIndex, position, onMove, onOpen } = props;
  const button = useRef<HTMLButtonElement>(null);
  const from = useRef<Point>({ left: 0, top: 0 });
  const [isMoved, setMoved] = useState(false);
  const within = (value: number, room: number) => Math.max(0, Math.min(value, room - SIZE));
  const drag = useDrag(
    ({ x, y }) => {
      if (!isMoved && Math.abs(x) <= STILL && Math.abs(y) <= STILL) return;
      setMoved(true);
      onMove({
        left: within(from.current.left + x, innerWidth),
        top: within(from.current.top + y, innerHeight),
      });
    },
    () => {
      const { left, top } = button.current!.getBoundingClientRect();
      from.current = { left, top };
      setMoved(false);
    },
  );
  return (
    <button
      ref={button}
      type="button"
      className="study-launcher"
      title={`${label}（可拖动）`}
      aria-label={label}
      style={{ ...(position ?? { right: 16, bottom: 150 }), zIndex }}
      // A click event may also end a drag. Keyboard clicks have `detail` 0.
      onClick={({ detail }) => (detail === 0 || !isMoved) && onOpen()}
      {...drag}
    >
      <BoardIcon />
    </button>
  );
}
