import { type CSSProperties, type ReactNode, useCallback, useState } from 'react';
import { Launcher } from '../../study/pane/Launcher';
import { PaneFrame, PaneTitle } from '../../study/pane/PaneFrame';
import type { Point } from '../../study/pane/useDrag';

interface TopicPaneProps {
  title: string;
  /** The person's name in the title. */
  name: string;
  /** The switch between plate styles. */
  styles: ReactNode;
  /**
   * The board in the pane, and the one that covers the whole topic. The caller creates both, so
   * that moving the pane doesn't render them again.
   */
  board: ReactNode;
  wholeBoard: ReactNode;
}

const NARROWEST = 280;
/** The initial width, if there is room for it; high windows have room for a larger board. */
const widestPane = () => Math.max(640, Math.round(innerHeight * 0.7));
/** How much of the pane stays visible when the user drags it to the edge of the window. */
const SEEN = { width: 280, height: 120 };
const LAYER = 20;
/** On a smaller board nobody could read the texts. */
const READABLE = { width: 460, height: 430 };
/** The sum of the gaps beside the panes and texts of a topic. */
const GAPS = 80;
/** The distance of the pane from the top of the page, or of the window if that is low. */
const FROM_TOP = 10;
const COMFORTABLE_HEIGHT = 560;

const between = (least: number, value: number, most: number) =>
  Math.max(least, Math.min(value, most));

interface Room {
  width: number;
  top: number;
  /** Below the pane, for the reply bar, even when that quotes an answer. */
  below: number;
  /** There is only room beside the question if the figures of the topic stand above it. */
  isNarrow: boolean;
  isReadable: boolean;
}

/**
 * The room for a pane beside a question that can still be read.
 *
 * @param side The width of the column with the figures of the topic.
 */
function roomIn(topic: HTMLElement, side: number): Room {
  const besideFigures = topic.clientWidth - 2.5 * side - GAPS;
  const isNarrow = besideFigures < READABLE.width;
  const width = isNarrow ? besideFigures + side : besideFigures;

  const fontScale = side / 200;
  const below = 92 * fontScale + 37;
  const heads = 54 * fontScale + 20;
  const heightFrom = (top: number) => innerHeight - top - below - heads;
  const usualTop = topic.getBoundingClientRect().top + FROM_TOP;
  const top = heightFrom(usualTop) < COMFORTABLE_HEIGHT ? FROM_TOP : usualTop;
  const isReadable = width >= READABLE.width && heightFrom(top) >= READABLE.height;
  return { width, top, below, isNarrow, isReadable };
}

/**
 * The chart of a topic: in a pane over the page, in place of the topic, or folded into a button. It
 * starts folded if there is no room for a readable board beside the question. Then it opens over the
 * whole page.
 */
export function TopicPane(props: TopicPaneProps) {
  const { title, name, styles, board, wholeBoard } = props;
  const [room, setRoom] = useState<Room | null>(null);
  /** What the user has chosen in place of the pane. */
  const [chosen, setChosen] = useState<'launcher' | 'full' | null>(null);
  const [draggedWidth, setDraggedWidth] = useState<number | null>(null);
  const [position, setPosition] = useState<Point | null>(null);
  const [launcherAt, setLauncherAt] = useState<Point | null>(null);

  const followRoom = useCallback((ruler: HTMLElement) => {
    const topic = ruler.parentElement!;
    const measure = () => setRoom(roomIn(topic, ruler.offsetWidth));
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(topic);
    observer.observe(ruler);
    return () => observer.disconnect();
  }, []);
  return (
    <>
      <i ref={followRoom} className="topic-pane-ruler" />
      {room && shown(room)}
    </>
  );

  function shown(room: Room) {
    const form = chosen ?? (room.isReadable ? 'pane' : 'launcher');
    const width = draggedWidth ?? between(READABLE.width, room.width, widestPane());
    const fold = (
      <button type="button" className="link" onClick={() => setChosen('launcher')}>
        缩小
      </button>
    );
    if (form === 'launcher') {
      return (
        <Launcher
          label="展开关联盘面"
          zIndex={LAYER}
          position={launcherAt}
          onMove={setLauncherAt}
          onOpen={() => setChosen(room.isReadable ? null : 'full')}
        />
      );
    }
    if (form === 'full') {
      return (
        <section
          className="study-pane-full topic-chart-full"
          aria-label={title}
          data-over-page={!room.isReadable || undefined}
        >
          <header>
            <PaneTitle title={title} name={name} />
            {styles}
            {room.isReadable && (
              <button type="button" className="link" onClick={() => setChosen(null)}>
                还原
              </button>
            )}
            {fold}
          </header>
          {wholeBoard}
        </section>
      );
    }
    return (
      <div
        className="topic-pane"
        data-narrow={room.isNarrow || undefined}
        // It also covers the head of the page.
        data-high={room.top === FROM_TOP || undefined}
        style={{ '--taken': `${room.top + room.below}px` } as CSSProperties}
      >
        <PaneFrame
          title={title}
          name={name}
          width={width}
          zIndex={LAYER}
          anchor={{ right: room.isNarrow ? 20 : 'calc(200px * var(--fs) + 36px)', top: room.top }}
          position={position}
          onMove={({ left, top }) =>
            setPosition({
              left: between(0, left, innerWidth - SEEN.width),
              top: between(0, top, innerHeight - SEEN.height),
            })
          }
          onResize={(wanted) => setDraggedWidth(between(NARROWEST, wanted, widestPane()))}
          tools={
            <>
              {styles}
              <button type="button" className="link" onClick={() => setChosen('full')}>
                全屏
              </button>
              {fold}
            </>
          }
        >
          {board}
        </PaneFrame>
      </div>
    );
  }
}
