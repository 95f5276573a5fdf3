import type { StarDecorateTable } from '@vondrel/engine';

/** 化禄 化权 化科 化忌 */
export const SIHUA_FIELDS = ['lu', 'quan', 'ke', 'ji'] as const;
export type SihuaField = (typeof SIHUA_FIELDS)[number];

/** The names of the four stars; empty if unknown. */
export type Sihua = Readonly<Record<SihuaField, string>>;

/** 四化 of one stem. */
interface SihuaRow extends Sihua {
  readonly gan: string;
}

const CODES = 'ABCD';

/** 十干四化: one row for each stem from 甲 to 癸. */
export function buildSihuaMap(table: StarDecorateTable): SihuaRow[] {
  return [...table.fetchStarDecorateTable()].map(([{ name: gan }, stars]) => {
    const row = { gan, lu: '', quan: '', ke: '', ji: '' };
    for (const [star, { code }] of stars) {
      const field = SIHUA_FIELDS[CODES.indexOf(code)];
      if (field) row[field] = star.name;
    }
    return row;
  });
}

/** All stars that have this transformation with some stem, without duplicates. */
export function starsOf(rows: readonly Sihua[], field: SihuaField): string[] {
  return [...new Set(rows.map((row) => row[field]).filter(Boolean))].sort();
}

/**
 * The four stars after the user has chosen one. The other three come from the first stem that gives
 * this star the transformation.
 */
export function withStar(
  rows: readonly Sihua[],
  sihua: Sihua,
  field: SihuaField,
  star: string,
): Sihua {
  const row = star ? rows.find((each) => each[field] === star) : undefined;
  if (!row) return { ...sihua, [field]: star };
  const { lu, quan, ke, ji } = row;
  return { lu, quan, ke, ji };
}
