/** Defined only while a test drives the application. */
declare const __tested: object | undefined;

/** Lets tests of the running application read and change the state of this window. */
export function offerToTests(parts: object): void {
  if (typeof __tested !== 'undefined') Object.assign(__tested, parts);
}
