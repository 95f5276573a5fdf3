import type { CSSProperties } from 'react';
import type { PanKind, Settings } from '../../../settings/types';

const LINE_COLORS: Readonly<Record<string, string>> = {
  black: 'var(--ink)',
  blue: 'var(--layer-2)',
};
const LINE_WIDTHS = ['1', '1.5', '2'];

/** Grid lines and ink that the user chose for the 四化 board; the other boards keep the skin's. */
export function boardLook(
  settings: Settings,
  kind: PanKind,
): { className: string; style?: CSSProperties } {
  if (kind !== 'sihua') return { className: '' };
  const color = LINE_COLORS[settings['mingpan.sihua.lineColor'] ?? ''];
  const width = settings['mingpan.sihua.lineWidth'] ?? '';
  return {
    className: settings['mingpan.starAllBlack'] === '1' ? 'mp-all-black' : '',
    style: {
      ...(color && { '--mp-line': color }),
      ...(LINE_WIDTHS.includes(width) && { '--mp-line-w': `${width}px` }),
    } as CSSProperties,
  };
}
