import { buildUserConfig, CharConfig, StarDecorateTable } from '@vondrel/engine';
import type { PlateSettings } from '../settings/types';
import { plateSettingsSig } from './plateSettings';

let configuredSig: string | null = null;

/** Configures the engine with the plate settings, unless it already has them. */
export function ensureEngineInit(settings: PlateSettings): void {
  const sig = plateSettingsSig(settings);
  if (sig === configuredSig) return;
  CharConfig.getInstance().initCharConfig(buildUserConfig(settings));
  applySihuaStarConfig();
  configuredSig = sig;
}

/** Brings the transformation table in line with the chosen variants of 甲 戊 庚 辛 壬 癸. */
function applySihuaStarConfig(): void {
  StarDecorateTable.getInstance().putNewStarDecorateTable(
    CharConfig.getInstance().ziweiCharConfig.starDecorateConfig,
  );
}
