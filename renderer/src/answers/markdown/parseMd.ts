import { answerLines, FENCE, FENCE_END } from '@vondrel/bridge';
import { isLegacyChartLang, legacyChartToJson } from '../spec/tableFences';

export interface MdList {
  kind: 'ul' | 'ol';
  items: string[];
  /** The first number, if it is greater than 1. */
  start?: number;
  /** All numbers of a list of years with gaps. */
  years?: number[];
}

/** The blocks of an answer. The screen and exported documents show the same list. */
export type MdBlock =
  | { t: 'p'; lines: string[] }
  | { t: 'h'; level: number; text: string }
  | { t: 'hr' }
  | { t: 'code'; text: string; lang: string }
  | { t: 'chart'; raw: string; closed: boolean }
  | { t: 'quote'; lines: string[] }
  /** `sub` is a list inside the only item. */
  | { t: 'ul' | 'ol'; items: string[]; start?: number; years?: number[]; sub?: MdList }
  | { t: 'table'; head: string[]; rows: string[][] };

const HEAD_RE = /^(#{1,6})(?!#)(.+)$/s;
const TABLE_SEP_RE = /^[\s|:]*-[\s|:-]*$/;
const HR_RE = /^\s{0,3}(?:-{3,}|\*{3,}|_{3,})\s*$/;
const UL_RE = /^\s{0,3}[-+*](?!\*)\s?(.*)$/s;
const OL_RE = /^\s{0,3}(\d+)[.)、](?!\d)\s?(.*)$/s;
const QUOTE_RE = /^\s{0,3}>\s?(.*)$/s;
const COLON_END_RE = /[:：,，、;；]$/;

const bulletText = (line: string): string | undefined =>
  HR_RE.test(line) ? undefined : UL_RE.exec(line)?.[1];
const numberedText = (line: string): string | undefined => OL_RE.exec(line)?.[2];
const quoteText = (line: string): string | undefined => QUOTE_RE.exec(line)?.[1];

/**
 * Lists are numbered from their first number, because many are written as "1. 1. 1.". Only years
 * are taken as they are.
 */
function numbersOf(lines: readonly string[]): Pick<MdList, 'start' | 'years'> {
  const numbers = lines.map((line) => Number(OL_RE.exec(line)?.[1]));
  const [start = 1] = numbers;
  if (start <= 1) return {};
  const areYears = start > 999 && numbers.some((number, i) => number !== start + i);
  return areYears ? { start, years: numbers } : { start };
}

/** Turns "[x] done" into "☑ done". */
const taskNormalize = (item: string): string =>
  item.replace(/^\[([ xX])\]\s?/, (_, mark: string) => (mark === ' ' ? '☐ ' : '☑ '));

/** The page takes half a minute to arrange a table with 100,000 columns. */
const MOST_COLUMNS = 100;

/** If there are too many cells, the last one gets the rest of the line. */
function splitTableRow(line: string): string[] {
  const inner = line
    .trim()
    .replace(/^\|/, '')
    .replace(/(?<!\\)\|$/, '');
  const cells = inner.split('|');
  if (cells.length > MOST_COLUMNS) cells.push(cells.splice(MOST_COLUMNS - 1).join('|'));
  return cells.map((cell) => cell.trim());
}

function fenceBlockOf(lang: string, body: readonly string[], closed: boolean): MdBlock {
  const text = body.join('\n');
  if (lang === 'chart') return { t: 'chart', raw: text, closed };
  if (isLegacyChartLang(lang)) {
    if (!closed) return { t: 'chart', raw: '', closed };
    const raw = legacyChartToJson(lang, text);
    if (raw) return { t: 'chart', raw, closed };
  }
  return { t: 'code', text, lang };
}

/**
 * Parses the Markdown of answers. It accepts any text, also one that is still arriving. Blocks
 * before the last one don't change when the text grows.
 */
export function parseMd(source: string): MdBlock[] {
  const lines = answerLines(source);
  const blocks: MdBlock[] = [];
  let at = 0;
  /** The block directly above the current line, without a blank line between them. */
  let above: MdBlock | undefined;

  /** Reads the following lines as long as they belong to the same block. */
  const take = (textOf: (line: string) => string | undefined): string[] => {
    const texts: string[] = [];
    for (; at < lines.length; at++) {
      const text = textOf(lines[at]!);
      if (text === undefined) break;
      texts.push(text);
    }
    return texts;
  };
  const add = (block: MdBlock): void => {
    blocks.push(block);
    above = block;
  };
  /**
   * Adds a list. If it follows an item that ends with a colon, such as "一、性格：", it becomes
   * part of that item.
   */
  const addList = ({ kind, ...list }: MdList): void => {
    const parent = above?.t === 'ul' || above?.t === 'ol' ? above : undefined;
    const [item = '', ...others] = parent?.items ?? [];
    const folds =
      parent?.t !== kind && !parent?.sub && others.length === 0 && COLON_END_RE.test(item);
    if (parent && folds) parent.sub = { kind, ...list };
    else add({ t: kind, ...list });
  };

  while (at < lines.length) {
    const line = lines[at]!;
    const fence = FENCE.exec(line);
    const heading = HEAD_RE.exec(line);
    if (fence) {
      at++;
      const body = take((inner) => (FENCE_END.test(inner) ? undefined : inner));
      const closed = at < lines.length;
      at++;
      // A code block is not shown before its second line has arrived.
      if (closed || body.length > 0) add(fenceBlockOf(fence[1]!.toLowerCase(), body, closed));
    } else if (!line.trim()) {
      at++;
      above = undefined;
    } else if (heading) {
      at++;
      add({ t: 'h', level: heading[1]!.length, text: heading[2]!.trim() });
    } else if (line.includes('|') && TABLE_SEP_RE.test(lines[at + 1] ?? '')) {
      at += 2;
      const rows = take((row) => (row.includes('|') ? row : undefined));
      add({ t: 'table', head: splitTableRow(line), rows: rows.map(splitTableRow) });
    } else if (HR_RE.test(line)) {
      at++;
      add({ t: 'hr' });
    } else if (bulletText(line) !== undefined) {
      addList({ kind: 'ul', items: take(bulletText).map(taskNormalize) });
    } else if (numberedText(line) !== undefined) {
      const first = at;
      const items = take(numberedText);
      addList({ kind: 'ol', items, ...numbersOf(lines.slice(first, at)) });
    } else if (quoteText(line) !== undefined) {
      add({ t: 'quote', lines: take(quoteText) });
    } else {
      at++;
      if (above?.t === 'p') above.lines.push(line);
      else add({ t: 'p', lines: [line] });
    }
  }
  return blocks;
}
