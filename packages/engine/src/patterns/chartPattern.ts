import type { DizhiRecord } from '../core/dizhi';
import type { Palace } from '../ziwei/palace';

/** A classical pattern (格局) that a chart forms. */
export interface ChartPattern {
  name: string;
  level: 'excellent' | 'good' | 'neutral' | 'caution';
  description: string;
  /** What makes the pattern. */
  required: string[];
  /** What strengthens it, where the pattern knows such conditions. */
  bonus?: string[];
  /** What spoils it, likewise. */
  breaking?: string[];
  source: string;
}

export type PalaceMap = ReadonlyMap<DizhiRecord, Palace>;

/** Adds a record for what it finds in the chart; `ming` is the palace of 命宫. */
export type Detector = (palaceMap: PalaceMap, ming: Palace, patterns: ChartPattern[]) => void;
