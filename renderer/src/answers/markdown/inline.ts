/** A piece of a line. What stands between two marks is plain text: marks do not nest. */
export interface Inline {
  kind: 'text' | 'code' | 'strong' | 'del' | 'em' | 'link';
  text: string;
  /** As it is written, marks included. */
  source: string;
  /** Of a link. */
  target?: string;
}

const INLINE_RE = /`([^`]+)`|\*\*([^*]+)\*\*|~~([^~]+)~~|\*([^*]+)\*|\[([^\]]+)\]\(([^()\s]+)\)/g;

const KINDS = ['code', 'strong', 'del', 'em', 'link'] as const;

/** Splits a line of an answer at its marks; the leftmost counts, and of two at one place the first kind. */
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

export const isWebAddress = (target = ''): boolean => /^https?:\/\//i.test(target);
