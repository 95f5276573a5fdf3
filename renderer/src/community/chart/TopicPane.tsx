import { type ReactNode, useState } from 'react';
import { Launcher } from '../../study/pane/Launcher';
import { PaneFrame, PaneTitle } from '../../study/pane/PaneFrame';
import type { Point } from '../../study/pane/useDrag';

interface TopicPaneProps {
  title: string;
  /** The person's name in the title. */
  name: string;
  /** The switch between plate styles. */
  styles: ReactNode;
  /** The initial width, if there is room for it. */
  widest: number;
  /**
   * The board in the pane, and the one that covers the whole topic. The caller creates both, so
   * that moving the pane doesn't render them again.
   */
  board: ReactNode;
  wholeBoard: ReactNode;
}

const NARROWEST = 280;
const WIDEST = 480;
/** How much of the pane stays visible when the user drags it to the edge of the window. */
const SEEN = { width: 280, height: 120 };
const LAYER = 20;
/** The smallest initial width; in a narrower pane the chart would be unreadable. */
const USUAL = 380;
/** The sum of the gaps beside the panes and texts of a topic. */
const GAPS = 80;

const between = (least: number, value: number, most: number) =>
  Math.max(least, Math.min(value, most));

/** The width that remains beside a readable question and the column of figures at the right. */
function roomIn(topic: HTMLElement): number {
  const side = topic.querySelector<HTMLElement>('.topic-side')?.offsetWidth ?? 0;
  return topic.clientWidth - 2.5 * side - GAPS;
}

/**
 * The chart of a topic: in a pane over the page, in place of the topic, or folded into a button. It
 * starts folded if the pane would cover the question.
 */
export function TopicPane(props: TopicPaneProps) {
  const { title, name, styles, widest, board, wholeBoard } = props;
  const [form, setForm] = useState<'pane' | 'launcher' | 'full' | null>(null);
  const [width, setWidth] = useState(widest);
  const [top, setTop] = useState(0);
  const [position, setPosition] = useState<Point | null>(null);
  const [launcherAt, setLauncherAt] = useState<Point | null>(null);
  const fold = (
    <button type="button" className="link" onClick={() => setForm('launcher')}>
      缩小
    </button>
  );

  const begin = (mark: HTMLElement | null) => {
    const topic = mark?.parentElement;
    if (!topic) return;
    const room = roomIn(topic);
    setForm(room < USUAL ? 'launcher' : 'pane');
    setWidth(between(USUAL, room, widest));
    setTop(topic.getBoundingClientRect().top + 10);
  };
  if (!form) return <i ref={begin} />;
  if (form === 'launcher') {
    return (
      <Launcher
        label="展开关联盘面"
        zIndex={LAYER}
        position={launcherAt}
        onMove={setLauncherAt}
        onOpen={() => setForm('pane')}
      />
    );
  }
  if (form === 'full') {
    return (
      <section className="study-pane-full topic-chart-full" aria-label={title}>
        <header>
          <PaneTitle title={title} name={name} />
          {styles}
          <button type="button" className="link" onClick={() => setForm('pane')}>
            还原
          </button>
          {fold}
        </header>
        {wholeBoard}
      </section>
    );
  }
  return (
    <PaneFrame
      title={title}
      name={name}
      width={width}
      zIndex={LAYER}
      anchor={{ right: 'calc(200px * var(--fs) + 36px)', top }}
      position={position}
      onMove={({ left, top }) =>
        setPosition({
          left: between(0, left, innerWidth - SEEN.width),
          top: between(0, top, innerHeight - SEEN.height),
        })
      }
      onResize={(wanted) => setWidth(between(NARROWEST, wanted, WIDEST))}
      tools={
        <>
          {styles}
          <button type="button" className="link" onClick={() => setForm('full')}>
            全屏
          </button>
          {fold}
        </>
      }
    >
      {board}
    </PaneFrame>
  );
}
