import type { WindowOptions } from './api';
import type { Page } from './browser/page';
import type { Notice } from './page/facts';

interface Bounds {
  left?: number;
  top?: number;
  width?: number;
  height?: number;
  windowState?: 'normal' | 'minimized' | 'maximized' | 'fullscreen';
}

const INSETS = `({ x: (outerWidth - innerWidth) / 2, width: outerWidth - innerWidth, height: outerHeight - innerHeight, left: screenX, top: screenY })`;

/** A window of the system around a page: its place, its size and whether it is minimised. */
export class Frame {
  readonly #id: Promise<number>;
  #inset: { x: number; y: number } | undefined;
  #minimized = false;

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

  /** The given place, else the one it has from the last time, else the middle of the screen. */
  async place({ width, height, x, y }: WindowOptions): Promise<void> {
    if (x !== undefined && y !== undefined)
      return this.#set({ left: Math.round(x), top: Math.round(y), width, height });
    if (this.page.hasPlace) return this.setSize(width, height);
    const screen = await this.#ask<{ x: number; y: number; width: number; height: number }>(
      '({ x: screen.availLeft, y: screen.availTop, width: screen.availWidth, height: screen.availHeight })',
    );
    const middle = (start: number, room: number, size: number) =>
      Math.round(start + Math.max(0, (room - size) / 2));
    return this.#set({
      left: middle(screen.x, screen.width, width),
      top: middle(screen.y, screen.height, height),
      width,
      height,
    });
  }

  setSize = (width: number, height: number) => this.#set({ width, height });

  async setContentSize(width: number, height: number): Promise<void> {
    const frame = await this.#ask<{ width: number; height: number }>(INSETS);
    await this.#set({ width: width + frame.width, height: height + frame.height });
  }

  setPosition = (x: number, y: number) => this.#set({ left: Math.round(x), top: Math.round(y) });

  restore(): Promise<void> {
    this.#minimized = false;
    return this.#set({ windowState: 'normal' });
  }

  async contentOrigin(): Promise<{ x: number; y: number }> {
    const frame =
      await this.#ask<Record<'x' | 'width' | 'height' | 'left' | 'top', number>>(INSETS);
    // Without a pointer seen yet: equal borders, and the rest of the height above the page.
    const inset = this.#inset ?? { x: frame.x, y: frame.height - frame.x };
    return { x: frame.left + inset.x, y: frame.top + inset.y };
  }

  async take(notice: Notice): Promise<void> {
    if (notice.kind === 'inset') this.#inset = notice;
    if (notice.kind !== 'shape') return;
    const { minWidth = 0, minHeight = 0 } = this.minimum;
    if (notice.visible) this.#minimized = false;
    else {
      const { bounds } = await this.page.send<{ bounds: Bounds }>('Browser.getWindowBounds', {
        windowId: await this.#id,
      });
      this.#minimized = bounds.windowState === 'minimized';
    }
    if (!this.#minimized && (notice.width < minWidth || notice.height < minHeight))
      await this.setSize(Math.max(notice.width, minWidth), Math.max(notice.height, minHeight));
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
