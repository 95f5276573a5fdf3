/** The setting `nav.paipanList`: which chart systems are offered under 排盘. */

export const PAIPAN_KEYS = ['ziwei', 'char8', 'liuyao', 'qimen'] as const;
export type PaipanKey = (typeof PAIPAN_KEYS)[number];

export const PAIPAN_LABELS: Readonly<Record<PaipanKey, string>> = {
  ziwei: '紫微斗数',
  char8: '八字命理',
  liuyao: '六爻',
  qimen: '奇门遁甲',
};

/** If the text has no valid key, all are selected. */
export function parsePaipanList(raw: string | undefined): PaipanKey[] {
  const named = (raw ?? '').split(',').map((piece) => piece.trim());
  const picked = PAIPAN_KEYS.filter((key) => named.includes(key));
  return picked.length > 0 ? picked : [...PAIPAN_KEYS];
}

export function serializePaipanList(keys: readonly PaipanKey[]): string {
  return PAIPAN_KEYS.filter((key) => keys.includes(key)).join(',');
}

/**
 * Whether birth charts of this kind are offered elsewhere. A list without any birth chart does not
 * restrict them.
 */
export function paipanAllowsShushu(raw: string | undefined, key: 'ziwei' | 'char8'): boolean {
  const picked = parsePaipanList(raw);
  return picked.includes(key) || !(picked.includes('ziwei') || picked.includes('char8'));
}
