const DAY_MS = 24 * 3600_000;

/** Times of the service name no zone: they are those of the place where people read them. */
export function localTime(at = new Date()): string {
  const two = (value: number) => String(value).padStart(2, '0');
  const date = [at.getFullYear(), two(at.getMonth() + 1), two(at.getDate())].join('-');
  return `${date}T${[at.getHours(), at.getMinutes(), at.getSeconds()].map(two).join(':')}`;
}

/** For samples, which are never old. */
export function daysAgo(days: number): string {
  return localTime(new Date(Date.now() - days * DAY_MS));
}
