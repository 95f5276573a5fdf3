/** The first line of a code block or a chart, with its language, and the last one. */
export const FENCE = /^\s*(?:`{3,}|~{3,})\s*([^\s`~]*)/;
export const FENCE_END = /^\s*(?:`{3,}|~{3,})\s*$/;

/** The first line of a chart. Its JSON may begin there. */
const CHART = /^\s*(?:`{3,}|~{3,})\s*(chart|hepan[-_]radar|life[-_]trend)(?=[\s`~{]|$)/i;
/**
 * The end mark behind a chart, with stray characters. On a line of its own and with a language, the
 * mark begins the next block instead.
 */
const END_MARK = /([\s\]},;]*)(?:`{3,}|~{3,})(?=([^\S\n]*[a-z])?)[^\S\n]*[。，；.,;]*/iy;
const LATE_MARK = /^\s*(?:`{3,}|~{3,})(?![`~]|\s*[a-z])\s*[。，；.,;]*/i;
/** The end of the text, perhaps with the first characters of an end mark. */
const NO_MORE = /[\s\]},;]*[`~]{0,2}$/y;

/**
 * The lines of an answer, in which each chart ends with a mark on a line of its own. Models also
 * write that mark beside other text or forget it, and then the chart would swallow what follows.
 */
export const answerLines = (answer: string): string[] => read(answer).lines;

/**
 * Closes a text that ended within a chart or a code block, so that text that is added later doesn't
 * become part of it.
 */
export const endedText = (text: string): string => (read(text).isOpen ? `${text}\n\`\`\`` : text);

/** What is read of an answer never changes when the text grows, so that nothing flickers. */
function read(answer: string): { lines: string[]; isOpen: boolean } {
  const text = answer.replaceAll(/\r\n?/g, '\n');
  const lines: string[] = [];
  let isCode = false;
  /** A chart has ended without its mark, which may still come. */
  let lacksMark = false;
  let at = 0;
  while (at <= text.length) {
    const line = lineAt(text, at);
    const next = at + line.length + 1;
    const chart = isCode ? null : CHART.exec(line);
    const late = lacksMark && LATE_MARK.exec(line);
    if (chart) {
      const [opening, kind = ''] = chart;
      const hasJson = /^\s*\{\s*(?:["}]|$)/.test(line.slice(opening.length));
      const from = hasJson ? at + opening.length : next;
      const end = /^chart$/i.test(kind) ? endOfJson(text, from) : endOfTable(text, from);
      lines.push(opening);
      if (from <= text.length)
        for (const each of text.slice(from, end).split('\n')) lines.push(each);
      if (end === undefined) return { lines, isOpen: true };
      lines.push('```');
      if (matchAt(NO_MORE, text, end)) return { lines, isOpen: true };
      const [mark = '', gap = '', language] = matchAt(END_MARK, text, end) ?? [];
      lacksMark = !mark || (language !== undefined && gap.includes('\n'));
      at = lacksMark ? end : end + mark.length;
    } else if (late && (lines.at(-1)?.trim() || !lineAt(text, next).trim())) {
      // Between an empty line and a text, the mark would begin a code block.
      lacksMark = false;
      at += late[0].length;
    } else {
      const isFence = FENCE.test(line);
      // Below a rule, a report goes on with its next answer.
      if (isFence || line === '---') lacksMark = false;
      isCode = isCode ? !FENCE_END.test(line) : isFence;
      lines.push(line);
      at = next;
    }
  }
  return { lines, isOpen: isCode };
}

function lineAt(text: string, at: number): string {
  const end = text.indexOf('\n', at);
  return text.slice(at, end < 0 ? undefined : end);
}

function matchAt(pattern: RegExp, text: string, at: number): RegExpExecArray | null {
  pattern.lastIndex = at;
  return pattern.exec(text);
}

/** A string ends with its line, even if its quotation mark is missing. */
const JSON_PART = /"(?:[^"\\\n]|\\.?)*"?|[[\]{}]|`{3,}|~{3,}|\n\s*/g;
/** No JSON goes on like this after an empty line. */
const TEXT = /[^\w\s"'{}[\],:/-]/;

/** Where the JSON ends, complete or not; undefined if it may go on. */
function endOfJson(text: string, from: number): number | undefined {
  let depth = 0;
  JSON_PART.lastIndex = from;
  for (let found; (found = JSON_PART.exec(text));) {
    const [part] = found;
    const next = text.charAt(JSON_PART.lastIndex);
    if (part === '{' || part === '[') depth++;
    else if (part === '}' || part === ']') {
      if (--depth <= 0) return JSON_PART.lastIndex;
    } else if (/^[`~]/.test(part) || (depth > 0 && /\n.*\n/.test(part) && TEXT.test(next)))
      return endBefore(text, found.index);
  }
  return undefined;
}

/** Where the rows of a table end; undefined if they may go on. */
function endOfTable(text: string, from: number): number | undefined {
  let hasRows = false;
  /** The separator of the row directly above. */
  let above: string | undefined;
  for (let at = from; at <= text.length;) {
    const line = lineAt(text, at);
    const mark = line.search(/`{3,}|~{3,}/);
    if (mark >= 0) return endBefore(text, at + mark);
    const separator = /[,|\t]/.exec(line)?.[0];
    // Between others, a row may lack its number, as in "| 感情 | — |".
    const isRow =
      (separator !== undefined && separator === above) ||
      line.split(/[,，|\t]/).some((cell, i) => i > 0 && isNumber(cell));
    const next = at + line.length + 1;
    // The last line may still become a row.
    if (hasRows && !isRow && /[\p{L}\d]/u.test(line) && next <= text.length)
      return endBefore(text, at);
    hasRows ||= isRow;
    above = isRow ? separator : undefined;
    at = next;
  }
  return undefined;
}

/** Also with its unit. A clause of a sentence may contain a number, but has words, too. */
const isNumber = (cell: string): boolean =>
  /\d/.test(cell) && !/\p{L}/u.test(cell.replace('分', ''));

const endBefore = (text: string, at: number): number => text.slice(0, at).trimEnd().length;
