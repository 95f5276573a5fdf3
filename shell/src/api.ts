/**
 * The types through which the main process uses the shell. Code outside this folder depends on
 * nothing else in it, and never on how a window is made.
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

/**
 * Called once by the process's entry module. The browser starts at once, before `whenReady` is
 * called.
 */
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
  /** Shown by the first window until it has a page; white when absent. */
  backgroundColor?: string;
  /** The program that starts the application again; this process's own command when absent. */
  launcher?: string;
  /** Another process waits for this start and tells the user if it fails. */
  isTried?: boolean;
}

export type Unsubscribe = () => void;

export interface ShellApp {
  readonly packaged: boolean;
  readonly version: string;
  /** Version texts to show to the user. */
  readonly versions: { shell: string; engine: string; runtime: string };
  readonly paths: { userData: string; resources: string; temp: string; home: string };
  /**
   * Resolves when this is the only instance for the user-data folder. Windows may still take a
   * while.
   */
  whenAlone(): Promise<void>;
  /**
   * Resolves when windows can be made. If no browser starts, the shell tells the user and ends the
   * process.
   */
  whenReady(): Promise<void>;
  onWindowAllClosed(listener: () => void): Unsubscribe;
  /** The user started the application a second time. */
  onActivate(listener: () => void): Unsubscribe;
  /**
   * The listeners run one after the other when the application quits. Each may take 2 s at most.
   */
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
  /** The page itself shows what has failed. */
  isTold?: boolean;
}

export interface ShellWindows {
  /** A window shows only its background until its page has loaded; `show()` puts it in front. */
  create(options: WindowOptions): ShellWindow;
  /** Open windows, oldest first, including those that are never shown. */
  list(): ShellWindow[];
  focused(): ShellWindow | undefined;
}

export interface ShellWindow {
  readonly id: number;
  readonly hidden: boolean;
  readonly destroyed: boolean;
  /** Loads one of our own pages. `name` is its file without the extension, such as `index`. */
  loadPage(name: string, query?: Record<string, string>): Promise<void>;
  /** Loads HTML that the application has made, for windows that are never shown. */
  loadHtml(html: string): Promise<void>;
  onReadyToShow(listener: () => void): Unsubscribe;
  /**
   * The scripts of the page have run to their end. A page that is reloaded reports it again. If it
   * takes long, the window offers the user a new try.
   */
  onStarted(listener: () => void): Unsubscribe;
  /**
   * The page could not be loaded, has failed before it was started, or has crashed. After a first
   * crash a visible page is reloaded instead, and only a second crash within a minute is reported.
   */
  onLoadFailed(listener: (failure: LoadFailure) => void): Unsubscribe;
  /**
   * The page tried to open a new window or another address. The shell refuses both and reports the
   * address here.
   */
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
  /** Closes the window without asking the page. Resolves when the window is gone. */
  close(): Promise<void>;
  destroy(): void;
  /**
   * Sends an event to this window's page. Events arrive in order, and are dropped if the page is
   * gone.
   */
  push(name: string, payload: unknown): void;
  /**
   * A PNG of this rectangle of the page, as it is displayed. `density` is the number of image
   * pixels for each CSS pixel; by default it is the screen's.
   */
  capture(rect?: Rect, density?: number): Promise<ShellImage>;
  printToPdf(options: PdfOptions): Promise<Uint8Array>;
  /** Evaluates an expression in the page. The result must be plain data. */
  evaluate<T>(expression: string): Promise<T>;
}

/** Options for printing on A4 paper. */
export interface PdfOptions {
  printBackground?: boolean;
  /** Inches. */
  margins?: { top: number; bottom: number; left: number; right: number };
  /** HTML; elements of class `pageNumber` and `totalPages` are filled in. */
  headerTemplate?: string;
  footerTemplate?: string;
}

/**
 * The page that sent a message; the same object for all its messages. `window` is undefined once
 * its window is closed.
 */
export interface Sender {
  readonly window: ShellWindow | undefined;
  /**
   * Calls the listener when the page that sent the message is gone: closed, reloaded or crashed.
   * Its window may still be open and show another page.
   */
  onPageGone(listener: () => void): Unsubscribe;
}

export interface ShellMessages {
  /**
   * Sets the only handler for this name; a second one throws. Arguments and result are plain data.
   */
  handle(name: string, handler: (sender: Sender, ...args: unknown[]) => unknown): void;
  listen(name: string, listener: (sender: Sender, ...args: unknown[]) => void): void;
}

/**
 * The preload script finds this object as `globalThis.__shellPort`, and deletes it there before the
 * page's own code runs.
 */
export interface PagePort {
  /**
   * Rejects with an Error whose message is `Error invoking remote method '<name>': <type of the
   * error>: <its message>`. If the handler's error has a `failureCode`, this error has the same
   * one.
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
  /** By default a single "确定". */
  buttons?: string[];
  cancelId?: number;
  /** The page of this window takes no input while the box is open. */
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
  /**
   * Works at any time, even without a window or a browser. Resolves when the user has closed the
   * box.
   */
  showErrorBox(title: string, text: string): Promise<void>;
  /** The index of the pressed button. */
  showMessageBox(options: MessageBoxOptions): Promise<number>;
  /** The chosen file, or undefined when cancelled. */
  openFile(options: FileBoxOptions): Promise<string | undefined>;
  saveFile(options: FileBoxOptions): Promise<string | undefined>;
  /**
   * Opens an http, https or mailto address outside the application. Resolves to false for any other
   * address, or if no program opens it.
   */
  openOutside(url: string): Promise<boolean>;
}

export interface ShellClipboard {
  writeText(text: string): Promise<void>;
  /** Writes all given formats at once. */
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
  /** Reads PNG, JPEG and WebP. Anything else gives an empty image. */
  fromBytes(bytes: Uint8Array): Promise<ShellImage>;
  fromDataUrl(dataUrl: string): Promise<ShellImage>;
}

/** Encrypts small secrets with a key that the operating system's protected storage keeps. */
export interface ShellSecrets {
  available(): boolean;
  /** The storage's name for the user, such as "macOS 钥匙串". */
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
  /**
   * Lets pages use the scheme in images and in `fetch`. Must be called before the first window is
   * made.
   */
  register(scheme: string): void;
  /** Can be called at any time after `register`. Until then every address answers 404. */
  handle(scheme: string, handler: (url: string) => SchemeAnswer | Promise<SchemeAnswer>): void;
}
