type GuaCiKind = 'guaci' | 'yao' | 'tuan' | 'xiang' | 'wenyan';

const COMMENTARIES = [
  ['彖曰', 'tuan'],
  ['象曰', 'xiang'],
  ['文言曰', 'wenyan'],
] as const;
const YAO_START = /^([初上][九六]|[九六][二三四五]|用[九六])[：:]/;

function guaCiLineKind(line: string): GuaCiKind {
  const commentary = COMMENTARIES.find(([start]) => line.startsWith(start));
  return commentary?.[1] ?? (YAO_START.test(line) ? 'yao' : 'guaci');
}

/**
 * The kind of each text of a hexagram. Only the first of several paragraphs begins with 文言曰, so the
 * plain paragraphs after it belong to 文言, too.
 */
export function guaCiKinds(lines: readonly string[]): GuaCiKind[] {
  const kinds = lines.map(guaCiLineKind);
  const wenyan = kinds.indexOf('wenyan');
  return kinds.map((kind, at) =>
    kind === 'guaci' && wenyan >= 0 && at > wenyan ? 'wenyan' : kind,
  );
}
