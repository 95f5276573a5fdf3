/*
 * Draws a tab strip and turns pointer, keyboard and menu input into calls to its owner, which
 * holds the tabs and the active id. The strip itself keeps only passing state: drop mark, menu,
 * tip and a wish to move the focus. A finished drag goes to `drop`, which reorders the tabs or
 * sends one to another window. Both ways out pass through `handOver`, which marks the tab as
 * leaving and lets go of it only after success. Tabs from floating windows come in through
 * `useMergeTarget`.
 */
import type { FloatOptions, MergedTab, MergeTabPayload } from '@vondrel/bridge';
import {
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { ChevronLeft, ChevronRight } from '../icons';
import { isDialogOpen } from '../isDialogOpen';
import { Menu } from '../Menu';
import { boundaryAt, edgeOf } from './boundary';
import { IS_FLOAT_WIN } from './floatWindow';
import { FLOAT_SIZE, tornPlace } from './tornPlace';
import { useLeaving } from './leaving';
import { useHandOver } from './useHandOver';
import { useHiddenTabs } from './useHiddenTabs';
import { useMainStrip } from './useMainStrip';
import { useMergeTarget } from './useMergeTarget';
import { type Dropped, useTabDrag } from './useTabDrag';
import './tabbar.css';

interface StripTab {
  readonly id: string;
  readonly name: string;
}

interface TabbarViewProps<Tab extends StripTab> {
  tabs: readonly Tab[];
  activeTabId: string;
  /**
   * The tabs are named after persons, so their names are not converted to traditional characters.
   */
  ofPersons?: boolean;
  /** Renders the content of a tab. Pressing a button in it neither selects nor drags the tab. */
  renderTab: (tab: Tab) => ReactNode;
  /** The tooltip of a tab, or of its save button. */
  tipOf: (tab: Tab, overSave: boolean) => string | undefined;
  onSelect: (id: string) => void;
  /** May ask the user first. */
  onClose: (id: string) => void;
  /** Removes a tab after another window has taken it. */
  onHandedOver: (id: string) => void;
  onCloseBatch: (id: string, mode: 'all' | 'left' | 'right') => void;
  /** `to` is the index after the move. */
  onMove: (from: number, to: number) => void;
  /** Resolves to the tab after any running save, before it moves to another window. */
  settled?: (tab: Tab) => Promise<Tab>;
  /** Options of the floating window for a tab. */
  floatOf: (tab: Tab) => FloatOptions;
  /** Called when a tab from a floating window is dropped here. */
  onMergeIn: (merged: MergedTab, index: number) => void;
  /**
   * Gets the tab that `settled` resolved to; the strip adds `screenX` itself.
   */
  buildMergePayload: (tab: Tab) => MergeTabPayload;
  /** Shown after the tabs. */
  actions?: ReactNode;
}

/** A tab strip. Tabs can be reordered by dragging, torn off into windows, and dropped back. */
export function TabbarView<Tab extends StripTab>(props: TabbarViewProps<Tab>) {
  const { tabs, activeTabId, settled = (tab) => Promise.resolve(tab) } = props;
  const translate = props.ofPersons ? 'no' : undefined;
  const { handOver } = useHandOver(props.onHandedOver);
  const leaving = useLeaving();
  // The whole bar, whose rectangle is the target for tabs from other windows. `row` is the
  // scrolling part inside it, against which drop positions and hidden tabs are measured.
  const strip = useRef<HTMLDivElement>(null);
  const row = useRef<HTMLDivElement>(null);
  /** Position of the drop mark, from the left end of the row. */
  const [mark, setMark] = useState<number | null>(null);
  // Keeps the id rather than the tab, so that each render looks the tab up again and the menu
  // vanishes if its tab is gone.
  const [menu, setMenu] = useState<{ x: number; y: number; id: string } | null>(null);
  const [tip, setTip] = useState<Tip | null>(null);
  // Set before a change is requested and used up by the layout effect below. It is a ref because
  // setting it needs no render of its own.
  const refocus = useRef(false);
  const mainStrip = useMainStrip();
  const hidden = useHiddenTabs(row, tabs);

  // Turns a boundary, which is an index between tabs, into the offset of the drop mark; null
  // removes the mark. Drags within this strip and tabs hovering from other windows share it.
  const preview = (boundary: number | null) =>
    setMark(boundary === null ? null : edgeOf(row.current, boundary));

  useMergeTarget({
    strip,
    onHover: (x) => preview(x === null ? null : boundaryAt(row.current, x)),
    onMerge(merged) {
      preview(null);
      const { viewportX: x } = merged;
      // Without a pointer position, the tab goes after the last one.
      props.onMergeIn(merged, x === null ? tabs.length : boundaryAt(row.current, x));
      // While a modal dialog is open, the tab that was active before the merge is selected again,
      // because the dialog may be part of its page.
      if (activeTabId && isDialogOpen()) props.onSelect(activeTabId);
    },
  });

  const activeTab = () => row.current?.querySelector<HTMLElement>('[aria-selected=true]');
  // The new active tab is in the DOM only after the render, so scrolling and focus wait until
  // here. The focus moves only if a key or the menu caused the change; otherwise it would be taken
  // from wherever the user is typing.
  useLayoutEffect(() => {
    showTab(activeTab());
    if (refocus.current) activeTab()?.focus();
    refocus.current = false;
  }, [tabs.length, activeTabId]);
  useEffect(() => {
    // Observes elements, not positions in the list, so it is set up again when another tab becomes
    // active.
    const observer = new ResizeObserver(() => showTab(activeTab()));
    // The width of a tab changes when its save button appears.
    for (const each of [row.current, activeTab()]) if (each) observer.observe(each);
    return () => observer.disconnect();
  }, [tabs.length, activeTabId]);

  const popOut = (tab: Tab, place?: Pick<FloatOptions, 'x' | 'y'>) =>
    handOver(tab.id, '弹出', async () => {
      // Uses the tab that `settled` resolves to, not the one from the start, so the window gets
      // the state after a running save.
      const floating = props.floatOf(await settled(tab));
      // Later spreads win: options from `floatOf` override the place, and both override the
      // default size. From the menu there is no place, and spreading undefined adds nothing.
      return desk.window.createFloat({ ...FLOAT_SIZE, ...place, ...floating });
    });
  const mergeBack = (tab: Tab, screenX: number) =>
    handOver(tab.id, '合并', async () =>
      desk.window.mergeTab({ ...props.buildMergePayload(await settled(tab)), screenX }),
    );
  // A move carries indexes and goes straight to the owner. The other cases carry an id, which may
  // no longer be in the list. Their promises are not awaited, since `handOver` shows failures
  // itself.
  const drop = (dropped: Dropped) => {
    if (dropped.kind === 'move') return props.onMove(dropped.from, dropped.to);
    const tab = tabs.find(({ id }) => id === dropped.id);
    if (!tab) return;
    if (dropped.kind === 'out') void popOut(tab, tornPlace(dropped.at));
    else void mergeBack(tab, dropped.screenX);
  };
  const drag = useTabDrag({ strip, row, mainStrip, onPreview: preview, onDrop: drop });
  const { dragged } = drag;

  const onClick = (event: MouseEvent, id: string) => {
    if (!isMark(event.target) && !drag.isDropClick()) props.onSelect(id);
  };

  const onKeyDown = (event: KeyboardEvent, index: number) => {
    // Keys pressed on a button inside the tab bubble up to here. Without this check, Delete on a
    // focused save button would close the tab.
    if (event.target !== event.currentTarget) return;
    // `at` counts negative indexes from the end, so ArrowLeft on the first tab gives -1, the last
    // one. It doesn't wrap past the end, hence the remainder: with 3 tabs, ArrowRight on index 2
    // gives 3 % 3 = 0.
    const steps: Record<string, number> = {
      ArrowLeft: index - 1,
      ArrowRight: (index + 1) % tabs.length,
      Home: 0,
      End: -1,
      Delete: index,
    };
    const step = steps[event.key];
    const id = step === undefined ? undefined : tabs.at(step)?.id;
    if (id === undefined) return;
    if (event.key === 'Delete') props.onClose(id);
    else if (id !== activeTabId) props.onSelect(id);
    else return;
    // Not reached if the chosen tab is already active: nothing would change then, and the effect
    // that clears the flag would not run.
    refocus.current = true;
    event.preventDefault();
  };

  const menuTab = menu && tabs.find(({ id }) => id === menu.id);
  // Returns the handler for a menu item, so the batch is closed when the item is picked, not while
  // rendering.
  const closeBatch = (mode: 'all' | 'left' | 'right') => () => {
    if (!menuTab) return;
    refocus.current = true;
    props.onCloseBatch(menuTab.id, mode);
  };
  const alone = tabs.length <= 1;
  // The tip is held back during a drag or while the menu is open, and is dropped if its tab has
  // been closed.
  const tipTab = !menu && !dragged && tip && tabs.find(({ id }) => id === tip.id);
  const tipText = tipTab && props.tipOf(tipTab, tip.overSave);
  const scroller = (side: 'left' | 'right', label: string, icon: ReactNode) =>
    hidden[side] && (
      <button
        type="button"
        className={`tabbar-more tabbar-${side}`}
        title={label}
        aria-label={label}
        tabIndex={-1}
        onClick={() => {
          // Scrolls by 80% of the visible width, so that some tabs stay in sight: a row of 500 px
          // moves by 400 px.
          const way = (row.current?.clientWidth ?? 0) * 0.8;
          row.current?.scrollBy({ left: side === 'left' ? -way : way, behavior: 'smooth' });
        }}
      >
        {icon}
      </button>
    );
  const ghost = dragged?.over === 'out' && tabs.find(({ id }) => id === dragged.id);

  return (
    <div className="bar tabbar" ref={strip}>
      <div className="tabbar-tabs">
        <div
          className="tabbar-row"
          ref={row}
          role="tablist"
          aria-label="已打开的盘"
          onWheel={(event) => (event.currentTarget.scrollLeft += event.deltaY)}
          onScroll={hidden.look}
          onPointerLeave={() => setTip(null)}
          {...drag.handlers}
        >
          {tabs.map((tab, index) => {
            const own = dragged?.id === tab.id ? dragged : null;
            const classes = ['tabbar-tab'];
            if (own) classes.push(`tabbar-over-${own.over}`);
            // A leaving tab stays in the strip but is inert until the other window has answered,
            // so it can't be closed or dragged a second time.
            const isLeaving = leaving.includes(tab.id);
            if (isLeaving) classes.push('tabbar-over-out');
            return (
              <div
                key={tab.id}
                className={classes.join(' ')}
                data-tab={tab.id}
                inert={isLeaving}
                role="tab"
                aria-selected={tab.id === activeTabId}
                tabIndex={tab.id === activeTabId ? 0 : -1}
                style={own?.over === 'strip' ? { translate: `${own.dx}px` } : undefined}
                onClick={(event) => onClick(event, tab.id)}
                onKeyDown={(event) => onKeyDown(event, index)}
                onPointerOver={(event) => setTip(tipAt(event, tab.id))}
                onContextMenu={(event) => {
                  event.preventDefault();
                  setMenu({ x: event.clientX, y: event.clientY, id: tab.id });
                }}
              >
                {props.renderTab(tab)}
              </div>
            );
          })}
          {mark !== null && <i className="tabbar-mark" style={{ left: Math.max(0, mark - 2) }} />}
        </div>
        {scroller('left', '左边还有标签', <ChevronLeft />)}
        {scroller('right', '右边还有标签', <ChevronRight />)}
      </div>
      {props.actions && <div className="tabbar-actions compact">{props.actions}</div>}
      {tipText && (
        <div
          className="pop tabbar-tip"
          style={{ left: `min(${tip.x}px, 100vw - 28em)`, top: tip.y + 6 }}
          key={tipText}
        >
          {!tip.overSave && <b translate={translate}>{tipTab.name}</b>}
          {tipText}
        </div>
      )}
      {ghost && (
        <div
          className="pop tabbar-ghost"
          style={{ left: dragged?.x, top: dragged?.y }}
          translate={translate}
        >
          {ghost.name}
        </div>
      )}
      {menu && menuTab && (
        <Menu
          x={menu.x}
          y={menu.y}
          label={menuTab.name}
          onClose={() => setMenu(null)}
          items={[
            ...(IS_FLOAT_WIN
              ? []
              : [{ label: '弹出为独立窗口', onPick: () => void popOut(menuTab) }]),
            { label: '全部关闭', onPick: closeBatch('all'), apart: !IS_FLOAT_WIN },
            { label: '关闭右侧', onPick: closeBatch('right'), disabled: alone },
            { label: '关闭左侧', onPick: closeBatch('left'), disabled: alone },
          ]}
        />
      )}
    </div>
  );
}

interface Tip {
  id: string;
  overSave: boolean;
  x: number;
  y: number;
}

/**
 * With `nearest`, a tab that is already fully visible doesn't move the row.
 */
const showTab = (tab: HTMLElement | null | undefined) =>
  tab?.scrollIntoView({ block: 'nearest', inline: 'nearest' });

/**
 * Looks upwards from the target, because a click on a button often lands on the svg or path inside
 * it.
 */
const isMark = (target: EventTarget) => (target as Element).closest('button') !== null;

/**
 * Must be called during the event, as React clears `currentTarget` afterwards. The tip hangs at
 * the lower left corner of the tab, so it stays put while the pointer moves within it.
 */
function tipAt(event: MouseEvent, id: string): Tip {
  const { left, bottom } = event.currentTarget.getBoundingClientRect();
  const overSave = (event.target as Element).closest('[data-save]') !== null;
  return { id, overSave, x: left, y: bottom };
}
