import type { DizhiRecord } from '../core/dizhi';
import type { Palace } from '../ziwei/palace';

/** A classical pattern (格局) that a chart forms. */
export interface ChartPattern {
  name: string;
  level: 'excellent' | 'good' | 'neutral' | 'caution';
  description: string;
  /** The conditions that make the pattern. */
  required: string[];
  /**
   * Conditions that strengthen it and hold in this chart. Absent for patterns without such
   * conditions.
   */
  bonus?: string[];
  /** The same for conditions that spoil it. */
  breaking?: string[];
  source: string;
}

export type PalaceMap = ReadonlyMap<DizhiRecord, Palace>;

/** Adds the patterns that it finds in the chart. `ming` is 命宫. */
export type Detector = (palaceMap: PalaceMap, ming: Palace, patterns: ChartPattern[]) => void;
