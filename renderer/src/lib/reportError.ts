type Extras = Readonly<Record<string, string | number | null | undefined>>;

/** Writes a failure that the page does not show to the main log. Never throws, does not wait. */
export function reportError(scope: string, error: unknown, extra: Extras = {}): void {
  const pairs = Object.entries(extra)
    .filter(([, value]) => value !== undefined && value !== null && value !== '')
    .map(([key, value]) => `${key}=${value}`);
  const tail = pairs.length > 0 ? ` | ${pairs.join(' ')}` : '';
  writeLog('error', `[${scope}] ${detailOf(error)}${tail}`);
}

function detailOf(error: unknown): string {
  if (!(error instanceof Error)) return String(error);
  const stack = error.stack ? `\n${error.stack.split('\n').slice(0, 4).join('\n')}` : '';
  return error.message + stack;
}

/** The longest text that one line of the log can have. */
const LINE_LIMIT = 2000;

export function writeLog(level: 'error' | 'warn' | 'info' | 'debug', text: string): void {
  try {
    desk.log.write(level, text.slice(0, LINE_LIMIT));
  } catch {
    // The main process is gone, so there is no log.
  }
}
