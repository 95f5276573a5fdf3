import type { RelationType } from '@vondrel/liuyao';

interface RelationLook {
  color: string;
  dash?: string;
}

const look = (role: string, dash?: string): RelationLook => ({
  color: `var(--ly-rel-${role})`,
  ...(dash && { dash }),
});

/** The line styles of the relations, in the order of the legends. */
const LOOK_OF = {
  生: look('sheng'),
  克: look('ke'),
  冲: look('chong', '7 4'),
  合: look('he'),
  刑: look('xing', '6 3'),
  害: look('hai', '3 3'),
  比和: look('bihe', '2 4'),
  进神: look('jin'),
  退神: look('tui', '6 3'),
  化生: look('huasheng'),
  化旺: look('huawang'),
  化墓: look('huamu', '6 3'),
  化绝: look('huajue', '6 3'),
  化死: look('huasi', '6 3'),
} satisfies Record<RelationType, RelationLook>;

export const lookOf = (type: RelationType): RelationLook => LOOK_OF[type];

const TYPES = Object.keys(LOOK_OF) as RelationType[];
/** 生 克 冲 合 刑 害 比和 */
export const REL_LEGEND = TYPES.slice(0, 7);
/** Relations of a moving line to its 变爻. */
export const BIAN_LEGEND = TYPES.slice(7);
export const REL_COLORS = TYPES.map((type) => LOOK_OF[type].color);
