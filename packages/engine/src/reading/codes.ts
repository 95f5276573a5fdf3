import { StarDecorateCollection } from '../ziwei/starDecorateTable';

/** 禄 权 科 忌 for the codes A to D; the empty text for every other code. */
export function siHuaCodeToName(code: string): string {
  return StarDecorateCollection.StarDecorateList.find((type) => type.code === code)?.name ?? '';
}

/** The palaces of which a basic reading speaks beside the 命宫, by their codes. */
export const KEY_PALACE_NAMES: Readonly<Record<string, string>> = {
  CAIBO: '财帛',
  GUANLU: '官禄',
  FUQI: '夫妻',
  JI_E: '疾厄',
  QIANYI: '迁移',
  TIANZHAI: '田宅',
  FUDE: '福德',
};

export const KEY_PALACE_CODES: readonly string[] = Object.keys(KEY_PALACE_NAMES);
