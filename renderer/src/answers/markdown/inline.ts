/** A piece of a line. The text between two marks is plain, because marks don't nest. */
export interface Inline {
  kind: 'text' | 'code' | 'strong' | 'del' | 'em' | 'link';
  text: string;
  /** The original text with its marks. */
  source: string;
  /** The address of a link. */
  target?: string;
}

const INLINE_RE = /`([^`]+)`|\*\*([^*]+)\*\*|~~([^~]+)~~|\*([^*]+)\*|\[([^\][]+)\]\(([^()\s]+)\)/g;

const KINDS = ['code', 'strong', 'del', 'em', 'link'] as const;

/**
 * Splits a line at its marks, from left to right. If two kinds start at the same place, the first
 * one in `KINDS` wins.
 */
export function inlineNodes(line: string): Inline[] {
  const pieces: Inline[] = [];
  let end = 0;
  const addText = (until: number) => {
    const text = line.slice(end, until);
    if (text) pieces.push({ kind: 'text', text, source: text });
  };
  for (const match of line.matchAll(INLINE_RE)) {
    const [source, ...groups] = match;
    const kind = KINDS.find((_, i) => groups[i] !== undefined) ?? 'code';
    addText(match.index);
    pieces.push({ kind, text: groups[KINDS.indexOf(kind)] ?? '', source, target: groups[5] });
    end = match.index + source.length;
  }
  addText(line.length);
  return pieces;
}
