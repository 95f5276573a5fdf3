/** All dark enough for white text. */
const SHELF_COLORS = [
  '#8a4a3b',
  '#3f6288',
  '#3d7053',
  '#8a6f35',
  '#6a4a8c',
  '#2f6d78',
  '#7d5748',
  '#8f763f',
  '#4a5a7a',
  '#8a5a4a',
] as const;

/** Returns the same colour for the same text. */
export function coverColor(seed: string): string {
  let hash = 0;
  for (let i = 0; i < seed.length; i++) hash = (hash * 31 + seed.charCodeAt(i)) | 0;
  return SHELF_COLORS[Math.abs(hash) % SHELF_COLORS.length]!;
}

/** The word for the kind on the cover. */
export function kindWord(assetType: string): string {
  if (assetType === 'BOOK') return '术典';
  return assetType === 'ENTRY' ? '词条' : '技法';
}
