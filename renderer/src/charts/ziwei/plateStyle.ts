import type { PanType } from '@vondrel/bridge';
import { CharType } from '@vondrel/engine';

export const CHAR_TYPE_MAP: Readonly<Record<PanType, CharType>> = {
  sihua: CharType.SIHUA,
  feixing: CharType.FEIXING,
  sanhe: CharType.SANHE,
};

/** Labels of the plate styles, in the order in which they are offered. */
export const PAN_TYPE_TEXT: Readonly<Record<PanType, string>> = {
  sihua: '四化',
  feixing: '飞星',
  sanhe: '三合',
};

export function panKindOfCharType(type: CharType): PanType {
  if (type === CharType.SANHE) return 'sanhe';
  return type === CharType.FEIXING ? 'feixing' : 'sihua';
}
