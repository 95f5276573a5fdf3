import { fmtArg } from '@vondrel/bridge';
import { reportError, writeLog } from './reportError';

const LEVELS = { log: 'info', info: 'info', warn: 'warn', error: 'error', debug: 'debug' } as const;

/** Messages of the development tools, and a line that is printed after every chart. */
const NOISE = /react devtools|^\[vite\]|^\[hmr\]|security warning|^排盘结束$/i;

/** Sends console output and uncaught errors of this page to the main log. Called once. */
export function installLogForwarding(): void {
  for (const [call, level] of Object.entries(LEVELS) as [keyof typeof LEVELS, 'info'][]) {
    const print = console[call].bind(console);
    console[call] = (...args: unknown[]) => {
      print(...args);
      forward(level, args);
    };
  }
  const at = () => location.hash || location.pathname;
  window.addEventListener('error', ({ error, message, filename, lineno, colno }) => {
    const file = [filename, lineno, colno].join(':');
    reportError('window.onerror', (error as unknown) ?? message, { at: at(), file });
  });
  window.addEventListener('unhandledrejection', ({ reason }) => {
    reportError('unhandledrejection', reason, { at: at() });
  });
}

function forward(level: 'info', args: unknown[]): void {
  try {
    const text = args.map(fmtArg).join(' ');
    if (!NOISE.test(text)) writeLog(level, text);
  } catch {
    // The console has the message already.
  }
}
