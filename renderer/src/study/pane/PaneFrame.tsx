import { type CSSProperties, type ReactNode, useRef, useState } from 'react';
import { Drawable } from '../../ui/Drawable';
import { WithNames } from '../../ui/WithNames';
import { type Point, useDrag } from './useDrag';
import './pane.css';

interface PaneFrameProps {
  title: string;
  /** The person's name in the title; by default the whole title. */
  name?: string | undefined;
  /** The system in one word. */
  system?: string;
  tools: ReactNode;
  width: number;
  zIndex: number;
  /** The position after the user has moved the pane; null before. */
  position: Point | null;
  /** The position before the user moves the pane. */
  anchor?: CSSProperties;
  onMove: (position: Point) => void;
  /** Called when the pane is dragged out of the window. */
  onDraggedOut?: () => void;
  /** Called when the user drags the right edge. */
  onResize?: (width: number) => void;
  children: ReactNode;
}

/** True if the pointer is far enough outside the window to open the pane in its own window. */
const isOutside = ({ clientX, clientY }: { clientX: number; clientY: number }): boolean =>
  clientY < -20 || clientX < -50 || clientX > innerWidth + 50;

export function PaneFrame(props: PaneFrameProps) {
  const { title, name, system, tools, width, zIndex, position, onMove, onDraggedOut, onResize } =
    props;
  const pane = useRef<HTMLElement>(null);
  const from = useRef<Point>({ left: 0, top: 0 });
  const [startWidth, setStartWidth] = useState(width);

  const head = useDrag(
    ({ x, y }, event) => {
      if (onDraggedOut && isOutside(event)) {
        onDraggedOut();
        return false;
      }
      onMove({ left: from.current.left + x, top: from.current.top + y });
      return true;
    },
    () => {
      const { left, top } = pane.current!.getBoundingClientRect();
      from.current = { left, top };
    },
  );
  const grip = useDrag(
    ({ x }) => onResize?.(startWidth + x),
    () => setStartWidth(width),
  );
  // Below the row of cases, so that their buttons can still be pressed.
  const place = position ?? props.anchor ?? { right: 196, top: 104 };
  return (
    <section
      ref={pane}
      className="pop study-pane"
      aria-label={title}
      style={{ ...place, width, zIndex }}
    >
      <header className="bar" {...head}>
        <PaneTitle title={title} name={name} system={system} />
        {tools}
      </header>
      <div className="study-pane-body">
        <Drawable board={title}>{props.children}</Drawable>
      </div>
      {onResize && <div className="study-pane-grip" title="拖动调整盘面宽度" {...grip} />}
    </section>
  );
}

export function PaneTitle(props: Pick<PaneFrameProps, 'title' | 'name' | 'system'>) {
  const { title, name = title, system } = props;
  return (
    <h2 title={title}>
      <span>
        <WithNames text={title} names={[name]} />
      </span>
      {system && <small> · {system}</small>}
    </h2>
  );
}
