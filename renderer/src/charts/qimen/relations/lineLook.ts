import type { PalaceEdge } from '@vondrel/qimen';
import type { LayoutEdge } from './layout';

interface LineLook {
  /** The CSS variable of its colour. */
  color: string;
  width: number;
  dash?: string;
  /** Higher layers are drawn above lower ones. */
  layer: number;
}

const look = (role: string, width: number, layer: number, dash?: string): LineLook => ({
  color: `var(--qm-rel-${role})`,
  width,
  layer,
  dash,
});

/**
 * The line styles of the relations, in the order of the legend. Relations that only mark a state
 * have no line.
 */
const LOOK_OF: ReadonlyMap<string, LineLook> = new Map([
  ['击刑', look('xiong', 3, 2, '2 2')],
  ['迫', look('po', 3, 2, '7 4')],
  ['入墓', look('xiong', 3, 2, '2 2')],
  ['冲', look('chong', 2.5, 1, '7 4')],
  ['制', look('zhi', 2.2, 1, '5 3')],
  ['克', look('ke', 2.5, 1)],
  ['刑', look('xing', 2.2, 1, '6 3')],
  ['害', look('hai', 2.2, 1, '3 3')],
  ['生', look('sheng', 1.8, 0)],
  ['和', look('he2', 1.8, 0)],
  ['合', look('he', 1.8, 0)],
  ['比和', look('bihe', 1.4, 0, '2 4')],
]);

export const LEGEND = [...LOOK_OF].map(([type, line]) => ({ type, ...line }));

/** A relation without a look of its own. */
const PLAIN = look('bihe', 1.4, 0);
const NO_LINE_TYPES: readonly string[] = '空亡 伏吟 反吟 旺 相 休 囚 废'.split(' ');

/** The relation that decides how a line looks: the strongest one that has a line style. */
export function drawTypeOf(line: LayoutEdge, edge: PalaceEdge | undefined): string | undefined {
  const types = [line.dominant, ...(edge?.items.map(({ type }) => type) ?? []), ...line.relations];
  return types.find((type) => type && !NO_LINE_TYPES.includes(type));
}

export function lookOf(type: string | undefined): LineLook {
  return LOOK_OF.get(type ?? '') ?? PLAIN;
}
