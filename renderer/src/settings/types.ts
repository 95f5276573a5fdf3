import type { CHART_SETTINGS } from '@vondrel/engine';

/** Settings as stored: key to text. A key that was never set is absent. */
export type Settings = Readonly<Record<string, string | undefined>>;

/**
 * What is kept of the settings with a chart: those that the engine is configured by. The compiler
 * takes no other key, and no function that wants all settings.
 */
export interface PlateSettings extends Readonly<
  Partial<Record<keyof typeof CHART_SETTINGS, string>>
> {
  /** Of an older version. */
  readonly 'mingpan.showShenSha'?: string;
}

/** Plate styles: 四化, 飞星, 三合. */
export type PanKind = 'sihua' | 'feixing' | 'sanhe';
