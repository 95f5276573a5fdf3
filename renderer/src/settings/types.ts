import type { CHART_SETTINGS } from '@vondrel/engine';

/** Settings as stored: key to text. A key that was never set is absent. */
export type Settings = Readonly<Record<string, string | undefined>>;

/**
 * The settings that are kept with a chart: those that configure the engine. The compiler accepts no
 * other key here, and no call of a function that needs all settings.
 */
export interface PlateSettings extends Readonly<
  Partial<Record<keyof typeof CHART_SETTINGS, string>>
> {
  /** Stored before 1.0.0. */
  readonly 'mingpan.showShenSha'?: string;
}
