/*
 * Words and lookups for the 克应 tab. A relation is given as a type and a direction seen from the
 * subject, and the phrase and the element chain share actorFirst, so both name the acting part
 * first. The other functions pick edges and entries out of a palace detail or explain how the
 * centre lodges.
 */
import {
  GAN_WUXING,
  type KeYingItem,
  type KeYingKind,
  MEN_WUXING,
  type PalaceDetail,
  type PalaceEdge,
  type QimenPlateConfig,
  type RelationItem,
  starWuXingOf,
} from '@vondrel/qimen';
import { parseEdgeNote } from '../relations/layout';

/**
 * The dash for an unknown name is also the value that wuXingChainOf recognises, so an unknown
 * element gives no chain.
 */
export const starWuXing = (xing: string) => starWuXingOf(xing) ?? '—';
export const menWuXing = (men: string) => MEN_WUXING.get(men) ?? '—';
export const ganWuXing = (gan: string) => GAN_WUXING.get(gan) ?? '—';

/** The part that acts first, then the one that it acts on. */
const actorFirst = (direction: RelationItem['direction'], subject: string, other: string) =>
  direction === 'in' ? [other, subject] : [subject, other];

/** 天英克开门 */
export function relPhrase(
  type: string,
  direction: RelationItem['direction'],
  subject: string,
  other: string,
): string {
  // A mutual relation has no actor, so the subject is named first. 比和 is treated this way whatever
  // its direction.
  if (direction === 'both' || type === '比和') return `${subject}与${other}${type}`;
  const [actor, target] = actorFirst(direction, subject, other);
  if (type === '生' || type === '克') return actor + type + target;
  if (['合', '冲', '刑', '害'].includes(type)) return `${actor}${target}相${type}`;
  // A type without wording of its own still shows who acts on whom, with the type in brackets.
  return `${actor} → ${target}（${type}）`;
}

/** 金生水 */
export function wuXingChainOf(
  type: string,
  direction: RelationItem['direction'],
  subject: string,
  other: string,
): string {
  if (type !== '生' && type !== '克') return '';
  // One missing element is enough to drop the chain, as half a chain would say nothing.
  if ([subject, other].some((element) => !element || element === '—')) return '';
  return actorFirst(direction, subject, other).join(type);
}

/** Which of star and door spends its strength; the door is the subject. */
export function shengSideNote(type: string, direction: RelationItem['direction']): string {
  if (type !== '生' || direction === 'both') return '';
  // The part that generates is the one that is drained. With out, the door feeds the star: 伤门 (木)
  // feeds 天英 (火), so the door's strength goes to the star.
  return direction === 'out' ? '（门力泄于星）' : '（星力耗于门）';
}

/** Splits the name of a 克应 that has several, such as 太白同宫、战格. */
export function nameTags(name: string): string[] {
  return name
    .split('、')
    .map((tag) => tag.trim())
    .filter(Boolean);
}

export function findEdgeByLabels(
  detail: PalaceDetail,
  source: string,
  target: string,
): PalaceEdge | undefined {
  // An edge is recognised by the two names parsed from its first note. The order counts: asking
  // with source and target swapped does not find the same edge.
  return detail.edges.find(({ notes }) => {
    const ends = parseEdgeNote(notes[0]);
    return ends?.source === source && ends.target === target;
  });
}

/** The strongest relation of an edge. */
export const firstItemOf = (edge: PalaceEdge | undefined): RelationItem | undefined =>
  edge?.items[0];

export function keYingHitOf(
  { keYingHit }: PalaceDetail,
  kind: KeYingKind,
  origin: 'self' | 'ji',
): KeYingItem | undefined {
  // The same kind can occur for the palace's own stem and for the lodged one, so the origin has to
  // match as well. The first match is taken.
  return keYingHit.find((hit) => hit.kind === kind && hit.from === origin)?.item;
}

/** The text above the 克应 of the centre. */
export function centerGongNote(config: Partial<QimenPlateConfig> | undefined): string {
  if (config?.dish === 'FEIPAN') return '飞盘不寄宫：中宫与各宫同看';
  switch (config?.centerGong) {
    case 'gen8':
      return '本宫为中宫天盘干寄艮 8 之原位';
    case 'yin_yang':
      return '本宫为中宫天盘干寄宫之原位（阳遁寄坤 2 / 阴遁寄艮 8）';
    case 'none':
      return '本盘中宫不寄：中宫干只在 5 宫显示；值符/值使落中 5 时仍退回寄坤 2';
    default:
      return '本宫为天盘干寄坤 2 之原位（本宫即中 5，故同时是寄宫来源）';
  }
}
