import type { UpdateEvent } from '@vondrel/bridge';

/** The install button is disabled this long, so that a key meant for the page doesn't press it. */
const INSTALL_READY_DELAY_MS = 2000;
export const TICK_MS = 250;
export const INSTALL_WAITING_HINT = '请稍候 2 秒…';

export const installCountdownSeconds = (ms: number): number => Math.ceil(ms / 1000);

export const installButtonText = (seconds: number): string =>
  seconds > 0 ? `正在准备安装…（${seconds}）` : '重启安装';

export interface UpdateState {
  isShown: boolean;
  phase: 'downloading' | 'downloaded' | 'error';
  /** Empty until a new version is found. */
  version: string;
  notes: string[];
  /** Download address for installing by hand in the browser. */
  link: string;
  /** Missing until the first data has arrived. */
  percent?: number;
  failure: string;
  linkFailure: string;
  readyInMs: number;
}

export const NO_UPDATE: UpdateState = {
  isShown: false,
  phase: 'downloading',
  version: '',
  notes: [],
  link: '',
  failure: '',
  linkFailure: '',
  readyInMs: 0,
};

type Act =
  | { type: 'open' | 'hide' | 'tick' | 'retry' | 'follow-link' }
  | { type: 'link-failed'; failure: string };

/** The state of the update dialog. It opens by itself when the user has to decide something. */
export function reduceUpdate(state: UpdateState, event: UpdateEvent | Act): UpdateState {
  switch (event.type) {
    case 'available':
      return {
        ...state,
        version: event.version,
        notes: (event.releaseNotes ?? '').split(/\r?\n/).filter((line) => line.trim() !== ''),
        link: event.downloadUrl ?? '',
        failure: '',
        linkFailure: '',
      };
    case 'progress':
      return { ...state, percent: event.percent };
    case 'downloaded':
      return {
        ...state,
        isShown: true,
        phase: 'downloaded',
        version: event.version,
        readyInMs: INSTALL_READY_DELAY_MS,
        linkFailure: '',
      };
    case 'error':
      // The about dialog reports the user's own checks. Other failed checks are not shown.
      if (event.manual || !state.version) return state;
      return {
        ...state,
        isShown: true,
        phase: 'error',
        failure: event.message,
        link: event.downloadUrl ?? '',
      };
    case 'open':
      // The dialog opens with a new try of the download.
      return {
        ...state,
        isShown: true,
        phase: state.phase === 'error' ? 'downloading' : state.phase,
      };
    case 'hide':
      return { ...state, isShown: false };
    case 'tick':
      return { ...state, readyInMs: Math.max(0, state.readyInMs - TICK_MS) };
    case 'retry':
      return { ...state, phase: 'downloading', failure: '', linkFailure: '' };
    case 'follow-link':
      return { ...state, linkFailure: '' };
    case 'link-failed':
      return { ...state, linkFailure: event.failure };
    default:
      return state;
  }
}
