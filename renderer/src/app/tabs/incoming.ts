import { formatAskTime, parseAskTime } from '@vondrel/qimen';

/** Checks for data that tabs get from callers, other windows and older sessions. */

/** Replaces an invalid time with the current one and calls `warn`. */
export function askTimeOrNow(askTime: string, warn: (now: string) => void): string {
  if (parseAskTime(askTime)) return askTime.trim();
  const now = formatAskTime(new Date());
  warn(now);
  return now;
}

/** Returns undefined if there is no time, and logs a warning if it is invalid. */
export function acceptedAskTime(askTime: string | undefined, warning: string): string | undefined {
  if (askTime === undefined) return undefined;
  if (parseAskTime(askTime)) return askTime.trim();
  console.warn(warning, askTime);
  return undefined;
}

type Given<Patch> = { [Field in keyof Patch]?: Exclude<Patch[Field], undefined> };

/** The patch without its undefined fields. */
export function defined<Patch extends object>(patch: Patch): Given<Patch> {
  return Object.fromEntries(
    Object.entries(patch).filter(([, value]) => value !== undefined),
  ) as Given<Patch>;
}
