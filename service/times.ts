const DAY_MS = 24 * 3600_000;

/** The service's times have no time zone. They are in the local time of this computer. */
export function localTime(at = new Date()): string {
  const two = (value: number) => String(value).padStart(2, '0');
  const date = [at.getFullYear(), two(at.getMonth() + 1), two(at.getDate())].join('-');
  return `${date}T${[at.getHours(), at.getMinutes(), at.getSeconds()].map(two).join(':')}`;
}

/** For sample data, whose dates count back from today. */
export function daysAgo(days: number): string {
  return localTime(new Date(Date.now() - days * DAY_MS));
}
