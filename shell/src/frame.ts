import type { Rect, WindowOptions } from './api';
import type { Page } from './browser/page';
import { fitInto } from './fitInto';
import type { Notice } from './page/facts';

interface Bounds {
  left?: number;
  top?: number;
  width?: number;
  height?: number;
  windowState?: 'normal' | 'minimized' | 'maximized' | 'fullscreen';
}

/** The display without its taskbar. */
const FREE_AREA = `({ x: screen.availLeft, y: screen.availTop, width: screen.availWidth, height: screen.availHeight, displayHeight: screen.height })`;
const INSETS = `({ x: (outerWidth - innerWidth) / 2, width: outerWidth - innerWidth, height: outerHeight - innerHeight, left: screenX, top: screenY })`;

/** Without a display the browser reports a small one, which must not limit any window. */
const ANYWHERE: Rect = { x: -1e6, y: -1e6, width: 2e6, height: 2e6 };

/** On some systems windows have invisible borders, which may reach beyond the display. */
const UNSEEN_EDGES = 16;

/** At least this share of a display stays free beside its taskbar. */
const LEAST_FREE = 0.75;

/** The tallest title bar, including the border below the window. */
const TITLE_BAR = 40;

/** A window of the system around a page: its place, its size and whether it is minimised. */
export class Frame {
  readonly #id: Promise<number>;
  #inset: { x: number; y: number } | undefined;
  #minimized = false;
  #placed: Promise<void> | undefined;

  constructor(
    private readonly page: Page,
    private readonly minimum: { minWidth?: number; minHeight?: number },
  ) {
    this.#id = page
      .send<{ windowId: number }>('Browser.getWindowForTarget', { targetId: page.id })
      .then(({ windowId }) => windowId);
    this.#id.catch(() => {});
  }

  get minimized(): boolean {
    return this.#minimized;
  }

  place(options: WindowOptions): Promise<void> {
    this.#placed = this.#place(options);
    return this.#placed;
  }

  /** Uses the given position, else the one from last time, else the middle of the display. */
  async #place({ width, height, x, y }: WindowOptions): Promise<void> {
    const area = await this.#freeArea();
    if (x !== undefined && y !== undefined) {
      const wanted = { x, y, width, height };
      // A position outside of this display is on another display.
      return isIn(area, wanted) ? this.#put(wanted) : this.#set(boundsOf(wanted));
    }
    if (this.page.hasPlace || !this.page.hasDisplay) return this.setSize(width, height);
    return this.#put({
      x: area.x + (area.width - width) / 2,
      y: area.y + (area.height - height) / 2,
      width,
      height,
    });
  }

  async setSize(width: number, height: number): Promise<void> {
    let now = await this.#bounds();
    if (now.windowState !== 'normal') {
      await this.restore();
      now = await this.#bounds();
    }
    await this.#put({ x: now.left, y: now.top, width, height });
  }

  async setContentSize(width: number, height: number): Promise<void> {
    const frame = await this.#ask<{ width: number; height: number }>(INSETS);
    await this.setSize(width + frame.width, height + frame.height);
  }

  setPosition = (x: number, y: number) => this.#set({ left: Math.round(x), top: Math.round(y) });

  restore(): Promise<void> {
    this.#minimized = false;
    return this.#set({ windowState: 'normal' });
  }

  async contentOrigin(): Promise<{ x: number; y: number }> {
    const frame =
      await this.#ask<Record<'x' | 'width' | 'height' | 'left' | 'top', number>>(INSETS);
    // Until the first pointer event we assume equal borders, with the title bar above the page.
    const inset = this.#inset ?? { x: frame.x, y: frame.height - frame.x };
    return { x: frame.left + inset.x, y: frame.top + inset.y };
  }

  async take(notice: Notice): Promise<void> {
    if (notice.kind === 'inset') this.#inset = notice;
    if (notice.kind !== 'shape') return;
    // Until it is placed, the window has the browser's default size.
    await this.#placed?.catch(() => {});
    const { windowState, left, top, width, height } = await this.#bounds();
    this.#minimized = windowState === 'minimized';
    // The system sets the size of a maximised window.
    if (windowState !== 'normal') return;
    const { minWidth = 0, minHeight = 0 } = this.minimum;
    const area = await this.#freeArea();
    const isTooSmall =
      width < Math.min(minWidth, area.width) || height < Math.min(minHeight, area.height);
    const isTooLarge = width > area.width + UNSEEN_EDGES || height > area.height + UNSEEN_EDGES;
    if (!isTooSmall && !isTooLarge) return;
    await this.#put({
      x: left,
      y: top,
      width: Math.max(width, minWidth),
      height: Math.max(height, minHeight),
    });
  }

  /** Moves the window there, or as near as its display allows. */
  async #put(wanted: Rect): Promise<void> {
    const { x, y, width, height } = await this.#freeArea();
    const bar = await this.#uncountedBar();
    const area = { x, y: y + bar, width, height: height - bar };
    await this.#set(boundsOf(fitInto(area, wanted)));
  }

  /** Some Linux desktops draw the title bar themselves, and the browser doesn't count it. */
  async #uncountedBar(): Promise<number> {
    const mayHaveOne = process.platform === 'linux' && this.page.hasDisplay;
    return mayHaveOne && (await this.#ask<boolean>('outerHeight === innerHeight')) ? TITLE_BAR : 0;
  }

  async #freeArea(): Promise<Rect> {
    if (!this.page.hasDisplay) return ANYWHERE;
    const { displayHeight, ...area } = await this.#ask<Rect & { displayHeight: number }>(FREE_AREA);
    // On Linux a panel on a shorter display also shortens the free area of a taller one.
    const isOtherPanel = area.height < displayHeight * LEAST_FREE;
    return isOtherPanel ? { ...area, height: displayHeight } : area;
  }

  async #bounds(): Promise<Required<Bounds>> {
    const windowId = await this.#id;
    const { bounds } = await this.page.send<{ bounds: Required<Bounds> }>(
      'Browser.getWindowBounds',
      { windowId },
    );
    return bounds;
  }

  async #set(bounds: Bounds): Promise<void> {
    const windowId = await this.#id;
    const change = () => this.page.send('Browser.setWindowBounds', { windowId, bounds });
    await change().catch(async () => {
      // A maximised or minimised window must be an ordinary one before it can be moved.
      await this.page.send('Browser.setWindowBounds', {
        windowId,
        bounds: { windowState: 'normal' },
      });
      await change();
    });
  }

  async #ask<T>(expression: string): Promise<T> {
    const { result } = await this.page.send<{ result: { value: T } }>('Runtime.evaluate', {
      expression,
      returnByValue: true,
    });
    return result.value;
  }
}

const isIn = (area: Rect, { x, y }: Rect) =>
  x >= area.x && y >= area.y && x < area.x + area.width && y < area.y + area.height;

function boundsOf({ x, y, width, height }: Rect): Bounds {
  return { left: Math.round(x), top: Math.round(y), width, height };
}
