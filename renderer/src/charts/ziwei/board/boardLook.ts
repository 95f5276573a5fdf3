import type { PanType } from '@vondrel/bridge';
import type { CSSProperties } from 'react';
import { readSetting } from '../../../settings/table';
import type { Settings } from '../../../settings/types';

const LINE_COLORS = {
  keep: undefined,
  black: 'var(--ink)',
  blue: 'var(--layer-2)',
};

/** Grid lines and ink that the user chose for the 四化 board; the other boards keep the skin's. */
export function boardLook(
  settings: Settings,
  kind: PanType,
): { className: string; style?: CSSProperties } {
  if (kind !== 'sihua') return { className: '' };
  const color = LINE_COLORS[readSetting(settings, 'mingpan.sihua.lineColor')];
  const width = readSetting(settings, 'mingpan.sihua.lineWidth');
  return {
    className: readSetting(settings, 'mingpan.starAllBlack') ? 'mp-all-black' : '',
    style: {
      ...(color && { '--mp-line': color }),
      '--mp-line-w': `${width}px`,
    } as CSSProperties,
  };
}
