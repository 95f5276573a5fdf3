const NAME = 'Vond';

/**
 * The browser enters itself, with the version of the operating system, as the program that made a
 * PDF. This enters our name instead. The file keeps its length, because a PDF holds the positions of
 * its parts.
 */
export function withOurName(pdf: Uint8Array): Uint8Array {
  const bytes = Buffer.from(pdf);
  const entry = /\/Creator (\((?:\\.|[^\\)])*\))/.exec(bytes.toString('latin1'));
  if (!entry) return pdf;
  const [whole, browser = ''] = entry;
  const start = entry.index + whole.length - browser.length;
  bytes.write(`(${NAME})`.padEnd(browser.length), start, 'latin1');
  return bytes;
}
