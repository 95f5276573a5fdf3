/** What the shell tells the script in a page, and the few names that both sides share. */
export interface PageFacts {
  /** Only top frames of this origin are our own pages. */
  origin: string;
  platform: string;
  versions: { shell: string; engine: string; runtime: string };
  /** Schemes of our own that `fetch` must reach. */
  schemes: string[];
  tested: boolean;
}

/** The function through which a page calls out; installed by the browser. */
export const SEND = '__shellSend';
/** The function of the page that takes answers and events. */
export const RECEIVE = '__shellReceive';
/** Below our origin: answers for addresses of our own schemes. */
export const SCHEME_PATH = '/.scheme';

/** What pages report beside the messages of the application. */
export type Notice =
  | { kind: 'focus'; focused: boolean }
  /** The size of the window or of its display may have changed. */
  | { kind: 'shape' }
  /** The page's corner as seen from the window's corner. */
  | { kind: 'inset'; x: number; y: number }
  | { kind: 'outside'; url: string };
