import { fmtArg, type LogLevel } from '@vondrel/bridge';

const TEXT_MAX = 2000;
const LEVELS = { log: 'info', info: 'info', warn: 'warn', error: 'error', debug: 'debug' } as const;

/**
 * Passes everything that the process prints to `record`. What is printed while that runs is not
 * recorded, because it could go on without end.
 */
export function installConsoleCapture(record: (level: LogLevel, text: string) => void): void {
  let capturing = false;
  for (const operation of Object.keys(LEVELS) as (keyof typeof LEVELS)[]) {
    const print = console[operation];
    console[operation] = (...args: unknown[]) => {
      print(...args);
      if (capturing) return;
      capturing = true;
      try {
        const text = args.map(fmtArg).join(' ').slice(0, TEXT_MAX);
        if (text) record(LEVELS[operation], text);
      } catch {
        // The line was printed, even if it can't be recorded.
      } finally {
        capturing = false;
      }
    };
  }
}
