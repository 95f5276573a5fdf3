/*
 * Stands in for the shell in tests with plain objects that write down calls and pushed messages
 * and never show anything. The test plays the browser and the user: it fails a load, reports a
 * load failure or finishes a close, and the listeners registered by the tested code run at once.
 * `close` only leaves a note, so a window stays listed until `finishClosing` or `destroy` ends it.
 */
import type { LoadFailure, Shell, ShellWindow, WindowOptions } from '@vondrel/shell';

export interface FakeWindow extends ShellWindow {
  options: WindowOptions;
  page?: string;
  calls: string[];
  pushed: [name: string, payload: unknown][];
  /** Makes the loading of the page fail. */
  failLoad(error: Error): void;
  reportLoadFailure(failure: LoadFailure): void;
  /** Ends the window, as if the user or the program had closed it. */
  finishClosing(): void;
}

/** Creates windows that only record the calls they get. */
export function fakeWindows() {
  const all: FakeWindow[] = [];
  const origin = { x: 200, y: 100 };

  function create(options: WindowOptions): FakeWindow {
    const closed: (() => void)[] = [];
    const loadFailed = new Set<(failure: LoadFailure) => void>();
    // Has no effect until `loadPage` replaces it with the reject function of its promise.
    let failLoad = (_error: Error) => {};
    const state = { destroyed: false, minimized: false };
    const window: Partial<FakeWindow> = {
      id: all.length + 1,
      options,
      hidden: options.visible === false,
      // A getter, so that a window the test already holds shows its end.
      get destroyed() {
        return state.destroyed;
      },
      calls: [],
      pushed: [],
      // The promise never resolves, it can only fail. With the query `{ floatId: 'a' }`, the page
      // `float-window` is noted as `float-window?floatId=a`.
      loadPage: (name, query) => {
        window.page = query ? `${name}?${new URLSearchParams(query).toString()}` : name;
        return new Promise((_resolve, reject) => (failLoad = reject));
      },
      failLoad: (error) => failLoad(error),
      onReadyToShow: () => () => {},
      onStarted: () => () => {},
      onLoadFailed: (listener) => {
        loadFailed.add(listener);
        return () => loadFailed.delete(listener);
      },
      reportLoadFailure: (failure) => loadFailed.forEach((listener) => listener(failure)),
      onOutsideAddress: () => () => {},
      onClosed: (listener) => {
        closed.push(listener);
        return () => {};
      },
      isMinimized: () => state.minimized,
      restore: () => {
        state.minimized = false;
        window.calls?.push('restore');
      },
      focus: () => window.calls?.push('focus'),
      push: (name, payload) => window.pushed?.push([name, payload]),
      contentOrigin: async () => origin,
      close: async () => void window.calls?.push('close'),
      destroy: () => window.finishClosing?.(),
      // The flag is set before the listeners run, so they no longer find this window in `list`,
      // and a second call does nothing.
      finishClosing: () => {
        if (state.destroyed) return;
        state.destroyed = true;
        for (const listener of closed) listener();
      },
    };
    // Closed windows stay in `all`, which keeps ids unique and positions stable.
    all.push(window as FakeWindow);
    return window as FakeWindow;
  }

  const shell = {
    windows: {
      create,
      list: () => all.filter((window) => !window.destroyed),
      focused: () => all[0],
    },
    dialogs: { openOutside: async () => true },
  } as unknown as Pick<Shell, 'windows' | 'dialogs'>;
  return { shell, all, create };
}
