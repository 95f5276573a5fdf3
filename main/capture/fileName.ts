export const CAPTURE_SAVE_FALLBACK = '紫微斗数';
export const CAPTURE_SAVE_DATA_FALLBACK = '紫微命盘';

/** Such as `六爻卦盘_裁剪_20260214093005.png`; the time is UTC. */
export function buildCaptureFileName(
  prefix: string | null | undefined,
  fallback: string,
  cropped: boolean,
): string {
  const time = new Date().toISOString().replace(/\D/g, '').slice(0, 14);
  return `${prefix?.trim() || fallback}_${cropped ? '裁剪_' : ''}${time}.png`;
}
