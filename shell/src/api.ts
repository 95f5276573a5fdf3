/**
 * The desktop as the main process sees it. Everything outside this folder is written against
 * these types and never learns how a window is made.
 */

export interface Shell {
  readonly app: ShellApp;
  readonly windows: ShellWindows;
  readonly messages: ShellMessages;
  readonly dialogs: ShellDialogs;
  readonly clipboard: ShellClipboard;
  readonly images: ShellImages;
  readonly secrets: ShellSecrets;
  readonly schemes: ShellSchemes;
}

/** Called once by the process's entry module; starts the web engine at once, before `ready`. */
export type StartShell = (options: ShellOptions) => Shell;

export interface ShellOptions {
  name: string;
  version: string;
  /** The folder with the built pages; their addresses are paths below it. */
  pagesDir: string;
  /** The built script that runs in each of our pages before the page's own code. */
  preloadFile: string;
  packaged: boolean;
  /** Where the user's data is kept; the shell's own default when absent. */
  userDataDir?: string;
  /** The program that starts the application again; this process's own command when absent. */
  launcher?: string;
  /** Another process waits for this start and tells the user if it fails. */
  isTried?: boolean;
}

export type Unsubscribe = () => void;

export interface ShellApp {
  readonly packaged: boolean;
  readonly version: string;
  /** `shell`, `engine` and `runtime`: three version texts for people. */
  readonly versions: { shell: string; engine: string; runtime: string };
  readonly paths: { userData: string; resources: string; temp: string; home: string };
  /** No other instance uses the user-data folder; windows may still take a while. */
  whenAlone(): Promise<void>;
  /** Resolves when windows and boxes can be made; rejects with a sentence when they never can. */
  whenReady(): Promise<void>;
  onWindowAllClosed(listener: () => void): Unsubscribe;
  /** The user started the application a second time. */
  onActivate(listener: () => void): Unsubscribe;
  /** Runs once, in the order of subscription; a promise is awaited for a moment (2 s at most). */
  onQuit(listener: () => void | Promise<void>): Unsubscribe;
  /** Closes all windows, runs the quit listeners and ends the process with code 0. */
  quit(): void;
  /** Quits in the same order, then starts the application again. */
  restart(): void;
  /** For a start that failed: closes every window, shows why in a box and ends with code 1. */
  fail(title: string, text: string): Promise<never>;
}

export interface Rect {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface WindowOptions {
  /** These sizes are reduced if the display is too small. */
  width: number;
  height: number;
  minWidth?: number;
  minHeight?: number;
  title: string;
  backgroundColor?: string;
  /** `false`: never shown, yet it paints without throttling and can be measured and captured. */
  visible?: boolean;
  /** Whether page scripts run; on unless `false`. */
  scripts?: boolean;
  x?: number;
  y?: number;
}

export interface LoadFailure {
  code: number;
  description: string;
  url: string;
}

export interface ShellWindows {
  /** A window shows only its background until its page has loaded; `show()` puts it in front. */
  create(options: WindowOptions): ShellWindow;
  /** Open windows in the order in which they were made, the never shown ones included. */
  list(): ShellWindow[];
  focused(): ShellWindow | undefined;
}

export interface ShellWindow {
  readonly id: number;
  readonly hidden: boolean;
  readonly destroyed: boolean;
  /** One of our own pages, by the name of its file without ending, such as `index`. */
  loadPage(name: string, query?: Record<string, string>): Promise<void>;
  /** A document of our own making, for windows that are never shown. */
  loadHtml(html: string): Promise<void>;
  onReadyToShow(listener: () => void): Unsubscribe;
  /**
   * Its page could not be had, or has crashed. A page that was on show already is loaded anew, and only
   * a second crash within a minute is reported.
   */
  onLoadFailed(listener: (failure: LoadFailure) => void): Unsubscribe;
  /** The page asked for a new window, or to go elsewhere. Both are refused; the address is given. */
  onOutsideAddress(listener: (url: string) => void): Unsubscribe;
  onClosed(listener: () => void): Unsubscribe;
  show(): void;
  focus(): void;
  restore(): void;
  isMinimized(): boolean;
  setSize(width: number, height: number): void;
  setContentSize(width: number, height: number): Promise<void>;
  setPosition(x: number, y: number): void;
  /** Where the page's top left corner is on the screen. */
  contentOrigin(): Promise<{ x: number; y: number }>;
  /** The page cannot refuse. Resolves when the window is gone. */
  close(): Promise<void>;
  destroy(): void;
  /** Sends an event to this window's page; in order, dropped when the page is gone. */
  push(name: string, payload: unknown): void;
  /**
   * What stands on the screen in this rectangle of the page, as PNG. It has so many pixels for each
   * of the page's; unless told, as many as the screen.
   */
  capture(rect?: Rect, density?: number): Promise<ShellImage>;
  printToPdf(options: PdfOptions): Promise<Uint8Array>;
  /** The value of an expression in the page; plain data only. */
  evaluate<T>(expression: string): Promise<T>;
}

/** On A4. */
export interface PdfOptions {
  printBackground?: boolean;
  /** Inches. */
  margins?: { top: number; bottom: number; left: number; right: number };
  /** HTML; elements of class `pageNumber` and `totalPages` are filled in. */
  headerTemplate?: string;
  footerTemplate?: string;
}

/** Who sent a message; `window` is missing when it closed before the message was read. */
export interface Sender {
  readonly window: ShellWindow | undefined;
  /**
   * Calls once the page that sent it is gone: its window was closed, or it was loaded anew or has
   * crashed, and its window may show another one.
   */
  onPageGone(listener: () => void): Unsubscribe;
}

export interface ShellMessages {
  /** One handler for a name; binding it twice throws. Arguments and answer are plain data. */
  handle(name: string, handler: (sender: Sender, ...args: unknown[]) => unknown): void;
  listen(name: string, listener: (sender: Sender, ...args: unknown[]) => void): void;
}

/**
 * What the preload script finds in the page as `globalThis.__shellPort`; the script takes it away
 * again before the page's own code runs.
 */
export interface PagePort {
  /**
   * Rejects with an Error whose message is
   * `Error invoking remote method '<name>': <type of the error>: <its message>`. If the handler's
   * error has a text as `failureCode`, this one has the same.
   */
  request(name: string, args: unknown[]): Promise<unknown>;
  send(name: string, args: unknown[]): void;
  on(name: string, listener: (payload: unknown) => void): Unsubscribe;
  readonly platform: string;
  readonly versions: { shell: string; engine: string; runtime: string };
}

export interface MessageBoxOptions {
  type?: 'info' | 'warning' | 'error' | 'question';
  title: string;
  message: string;
  detail?: string;
  /** One "确定" when absent. */
  buttons?: string[];
  cancelId?: number;
  /** Attached to this window and modal to it. */
  window?: ShellWindow;
}

export interface FileFilter {
  name: string;
  extensions: string[];
}

export interface FileBoxOptions {
  title: string;
  defaultPath?: string;
  filters?: FileFilter[];
  window?: ShellWindow;
}

export interface ShellDialogs {
  /** Works before any window and before `ready`; resolves when it was read. */
  showErrorBox(title: string, text: string): Promise<void>;
  /** The index of the pressed button. */
  showMessageBox(options: MessageBoxOptions): Promise<number>;
  /** The chosen file, or undefined when cancelled. */
  openFile(options: FileBoxOptions): Promise<string | undefined>;
  saveFile(options: FileBoxOptions): Promise<string | undefined>;
  /** Only http, https and mailto addresses; others answer false. */
  openOutside(url: string): Promise<boolean>;
}

export interface ShellClipboard {
  writeText(text: string): Promise<void>;
  /** All given forms in one write. */
  write(content: { text?: string; html?: string; image?: ShellImage }): Promise<void>;
}

export interface ShellImage {
  readonly width: number;
  readonly height: number;
  readonly empty: boolean;
  toPng(): Promise<Uint8Array>;
  toJpeg(quality: number): Promise<Uint8Array>;
  toDataUrl(): Promise<string>;
  resize(size: { width?: number; height?: number }): Promise<ShellImage>;
}

export interface ShellImages {
  /** PNG, JPEG and WebP; what cannot be read gives an empty image. */
  fromBytes(bytes: Uint8Array): Promise<ShellImage>;
  fromDataUrl(dataUrl: string): Promise<ShellImage>;
}

/** The operating system's protected storage, for small secrets. */
export interface ShellSecrets {
  available(): boolean;
  /** For people, such as "macOS 钥匙串". */
  readonly name: string;
  encrypt(text: string): Uint8Array;
  decrypt(bytes: Uint8Array): string;
}

export interface SchemeAnswer {
  status: number;
  contentType?: string;
  body?: Uint8Array;
}

export interface ShellSchemes {
  /** Before `ready`. Pages can then use the scheme in images and in `fetch`. */
  register(scheme: string): void;
  /** Any time later; until then each address answers 404. */
  handle(scheme: string, handler: (url: string) => SchemeAnswer | Promise<SchemeAnswer>): void;
}
