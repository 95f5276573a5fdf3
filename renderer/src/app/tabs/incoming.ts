import { formatAskTime, parseAskTime } from '@vondrel/qimen';

/** What tabs take over from callers, other windows and older sessions is checked here. */

/** An ask time that cannot be read becomes the current moment, after `warn`. */
export function askTimeOrNow(askTime: string, warn: (now: string) => void): string {
  if (parseAskTime(askTime)) return askTime.trim();
  const now = formatAskTime(new Date());
  warn(now);
  return now;
}

/** Undefined when there is none, or after a warning when it cannot be read. */
export function acceptedAskTime(askTime: string | undefined, warning: string): string | undefined {
  if (askTime === undefined) return undefined;
  if (parseAskTime(askTime)) return askTime.trim();
  console.warn(warning, askTime);
  return undefined;
}

type Given<Patch> = { [Field in keyof Patch]?: Exclude<Patch[Field], undefined> };

/** A patch without the fields that were not given. */
export function defined<Patch extends object>(patch: Patch): Given<Patch> {
  return Object.fromEntries(
    Object.entries(patch).filter(([, value]) => value !== undefined),
  ) as Given<Patch>;
}
