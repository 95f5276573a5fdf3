import type { QimenPlateConfig } from './types';
import { warn } from './warn';

type Fields = Readonly<Record<string, unknown>>;

const isPlainObj = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/**
 * The rules with which a qimen case was cast. Missing ones come from `current`. Null if the case
 * has none.
 */
export function restoreQimenConfig(
  chartJson: unknown,
  current: QimenPlateConfig,
): QimenPlateConfig | null {
  const stored = pickSnapshot(chartJson);
  if (!stored) return null;
  const unset = Object.keys(stored).filter((key) => stored[key] === null);
  if (unset.length > 0) {
    warn('[qimen] 案例口径快照里这些字段为空值，已沿用当前设置：%s', unset.join(', '));
  }
  const { feiPan, wangShuai, wangShuaiJson } = stored;
  const restored: Fields = {
    ...overlay(current, stored),
    feiPan: isPlainObj(feiPan) ? overlay(current.feiPan, feiPan) : current.feiPan,
    // If the case lacks the JSON text of the setting, it is made from the values that the board
    // applied.
    ...(isPlainObj(wangShuai) &&
      !(typeof wangShuaiJson === 'string' && wangShuaiJson.trim()) && {
        wangShuaiJson: JSON.stringify(wangShuai),
      }),
  };
  return restored as unknown as QimenPlateConfig;
}

function pickSnapshot(chartJson: unknown): Fields | undefined {
  const chart = typeof chartJson === 'string' ? parsed(chartJson) : chartJson;
  if (!isPlainObj(chart)) return undefined;
  const { configSnapshot, applied, jia, dish } = chart;
  if (isPlainObj(configSnapshot)) return configSnapshot;
  // The board stores these two fields outside `applied`.
  return isPlainObj(applied) ? { jia, dish, ...applied } : undefined;
}

function parsed(json: string): unknown {
  try {
    return JSON.parse(json);
  } catch {
    return undefined;
  }
}

/** Returns the keys of `base`, with the stored values where they exist. */
function overlay(base: object, stored: Fields): Fields {
  return Object.fromEntries(
    Object.entries(base).map(([key, value]) => [key, stored[key] ?? (value as unknown)]),
  );
}
