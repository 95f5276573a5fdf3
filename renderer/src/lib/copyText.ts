import { asShown } from './chinese/display';

/**
 * Copies a text in the characters in which the page shows it. `names` are the names of persons in
 * it.
 */
export const copyText = (text: string, names?: readonly string[]): Promise<void> =>
  copyExactly(asShown(text, names));

/** For what must not change: ids, paths, reports for support, and text that was selected. */
export async function copyExactly(text: string): Promise<void> {
  const answer = await desk.clipboard.writeText(text).catch(() => undefined);
  if (!answer?.ok) await navigator.clipboard.writeText(text);
}
