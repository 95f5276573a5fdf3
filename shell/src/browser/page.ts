import { Listeners } from '../listeners';
import type { Devtools } from './devtools';

/** One page of the browser: commands to it and events from it. */
export class Page {
  readonly #listeners = new Map<string, Listeners<unknown>>();
  readonly #closedListeners = new Listeners<void>();
  #closed = false;
  /** Whether the browser has put the window back where the user left it the last time. */
  hasPlace = false;

  constructor(
    private readonly devtools: Devtools,
    private readonly sessionId: string,
    /** Also the id of its top frame. */
    readonly id: string,
    readonly hasDisplay: boolean,
  ) {}

  get closed(): boolean {
    return this.#closed;
  }

  send<T = unknown>(method: string, params?: object): Promise<T> {
    return this.devtools.send<T>(method, params, this.sessionId);
  }

  /**
   * Sends a command without waiting. A failure is ignored, because the page may be gone by then.
   */
  tell(method: string, params?: object): void {
    void this.send(method, params).catch(() => {});
  }

  on<T>(method: string, listener: (params: T) => void): void {
    const all = this.#listeners.get(method) ?? new Listeners<unknown>();
    all.add((params) => listener(params as T));
    this.#listeners.set(method, all);
  }

  onClosed = (listener: () => void) => this.#closedListeners.add(listener);

  take(method: string, params: unknown): void {
    this.#listeners.get(method)?.emit(params);
  }

  close(): void {
    if (this.#closed) return;
    this.#closed = true;
    this.#closedListeners.emit();
  }

  /** Opens a further window of the same kind, from a context that the page cannot reach. */
  async openBeside(size: { width: number; height: number; x?: number; y?: number }): Promise<void> {
    const { executionContextId } = await this.send<{ executionContextId: number }>(
      'Page.createIsolatedWorld',
      { frameId: this.id, worldName: 'shell' },
    );
    const { width, height, x, y } = size;
    const place = x === undefined || y === undefined ? '' : `,left=${x},top=${y}`;
    const features = `popup,noopener,width=${width},height=${height}${place}`;
    await this.send('Runtime.evaluate', {
      contextId: executionContextId,
      expression: `window.open('about:blank', '', ${JSON.stringify(features)}) === null`,
      userGesture: true,
    });
  }
}
