import { buildUserConfig, CharConfig, StarDecorateTable } from '@vondrel/engine';
import type { PlateSettings } from '../settings/types';
import { plateSettingsSig } from './plateSettings';

let remembered: PlateSettings = {};
let configuredSig: string | null = null;

/** The settings that the engine was last configured with. Time layers use them too. */
export function rememberedSettings(): PlateSettings {
  return remembered;
}

/** Configures the engine with the plate settings, unless it already has them. */
export function ensureEngineInit(settings?: PlateSettings): void {
  if (settings) remembered = settings;
  const sig = plateSettingsSig(remembered);
  if (sig === configuredSig) return;
  CharConfig.getInstance().initCharConfig(buildUserConfig(remembered));
  applySihuaStarConfig();
  configuredSig = sig;
}

/** Brings the transformation table in line with the chosen variants of 甲 戊 庚 辛 壬 癸. */
function applySihuaStarConfig(): void {
  StarDecorateTable.getInstance().putNewStarDecorateTable(
    CharConfig.getInstance().ziweiCharConfig.starDecorateConfig,
  );
}
