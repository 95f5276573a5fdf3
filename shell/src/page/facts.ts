/** What the shell tells the script that it runs in each page. */
export interface PageFacts {
  /** Only top frames of this origin are our own pages. */
  origin: string;
  platform: string;
  versions: { shell: string; engine: string; runtime: string };
  /** Schemes of our own that `fetch` must reach. */
  schemes: string[];
  tested: boolean;
  /** Set in a checkout: the keys for the browser's own tools work. */
  mayDebug: boolean;
}

/** Name of the function with which a page sends messages to the shell. The browser installs it. */
export const SEND = '__shellSend';
/** Name of the object in the page that receives answers and events. */
export const RECEIVE = '__shellReceive';
/** Path on our own origin where `fetch` reaches the addresses of our schemes. */
export const SCHEME_PATH = '/.scheme';

/** What the shell's own script in a page reports to the shell. */
export type Notice =
  | { kind: 'focus'; focused: boolean }
  /** The size of the window or of its display may have changed. */
  | { kind: 'shape' }
  /** Position of the page inside its window. */
  | { kind: 'inset'; x: number; y: number }
  | { kind: 'outside'; url: string }
  /** The page's own scripts have run to their end. */
  | { kind: 'started' }
  /** One of them has failed. `isTold`: the page itself shows that. */
  | { kind: 'failed'; reason: string; isTold: boolean };
