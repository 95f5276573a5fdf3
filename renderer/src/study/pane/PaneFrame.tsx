import { type CSSProperties, type ReactNode, useRef, useState } from 'react';
import { WithName } from '../../ui/WithName';
import { type Point, useDrag } from './useDrag';
import './pane.css';

interface PaneFrameProps {
  title: string;
  /** The person's name in the title; all of it when absent. */
  name?: string | undefined;
  /** In a word. */
  system?: string;
  tools: ReactNode;
  width: number;
  zIndex: number;
  /** Where it was moved to, once it was. */
  position: Point | null;
  /** Where it stands before. */
  anchor?: CSSProperties;
  onMove: (position: Point) => void;
  /** It was dragged out of the window. */
  onDraggedOut?: () => void;
  /** Dragged wider by its right edge. */
  onResize?: (width: number) => void;
  children: ReactNode;
}

/** How far beyond the window a pane is meant for a window of its own. */
const isOutside = ({ clientX, clientY }: { clientX: number; clientY: number }): boolean =>
  clientY < -20 || clientX < -50 || clientX > innerWidth + 50;

/** A pane that floats over a page. */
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
  // Below the row of cases, whose buttons open the next one.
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
      <div className="study-pane-body">{props.children}</div>
      {onResize && <div className="study-pane-grip" title="拖动调整盘面宽度" {...grip} />}
    </section>
  );
}

export function PaneTitle(props: Pick<PaneFrameProps, 'title' | 'name' | 'system'>) {
  const { title, name = title, system } = props;
  return (
    <h2 title={title}>
      <span>
        <WithName text={title} name={name} />
      </span>
      {system && <small> · {system}</small>}
    </h2>
  );
}
