/**
 * The oldest version of Chrome, Edge and Chromium that shows the pages. The build translates newer
 * syntax for it, and the style sheets use nothing newer that a board could not do without; the
 * newest is `round()`. The README names this version, too.
 */
export const LOWEST_VERSION = 125;

/** `product` is a name and a version, such as `Chrome/125.0.6422.60`. */
export function isTooOld(product: string): boolean {
  const [, version] = /\/(\d+)\./.exec(product) ?? [];
  return version !== undefined && Number(version) < LOWEST_VERSION;
}
