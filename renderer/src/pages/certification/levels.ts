/**
 * The exams that can be taken. Marks and minutes are only displayed; the service applies its own.
 */
export const LEVEL_CARDS = [
  { level: 'L1', name: '初级研习者', passScore: 80, durationMin: 40, color: '#EBA970' },
  { level: 'L2', name: '中级研习者', passScore: 85, durationMin: 60, color: '#DA7F44' },
  { level: 'L3', name: '高级研习者', passScore: 90, durationMin: 90, color: '#B2612D' },
] as const;

export type LevelCard = (typeof LEVEL_CARDS)[number];
export type Level = LevelCard['level'];

export const levelName = (level: string): string =>
  LEVEL_CARDS.find((card) => card.level === level)?.name ?? level;
