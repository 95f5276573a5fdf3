/*
 * Turns a relation picked in the drawing into the texts, keywords and keys of a study card. The
 * signs come from the columns of `baziCase`, while the kind of relation, its direction and its
 * title come from `rel`. One name, chosen by `relationName`, serves as glossary key, keyword and
 * `vocabKey`.
 */
import { chips, type StudyFacts } from '../studyFacts';
import { wuxingOf } from '../wuxing';
import type { BaziCase, PillarFacts } from './baziCase';
import { listed } from './cellFacts';
import { thinBrief } from './glossary';
import { COLS, REL_LABEL } from './relationLayout';
import type { BaziRelTarget } from './relations';

/** The facts of a relation between two pillars, or inside one. `uid` names the chart. */
export function buildBaziRelationFacts(
  rel: BaziRelTarget,
  baziCase: BaziCase,
  uid: string,
): StudyFacts {
  // Inside a pillar `nodes` begins with the stem even if the branch acts, so `isStem` is true
  // there too.
  const isInside = rel.j < 0;
  const isStem = rel.nodes[0].startsWith('g');
  const { rizhu } = baziCase.facts.bazi;
  const name = relationName(rel, isInside, isStem);
  const signOf = (column: PillarFacts) => (isStem ? column.gan : column.zhi);
  // A pillar without a column drops out here, and with it its lines and keywords.
  const ends = (isInside ? [rel.i] : [rel.i, rel.j]).flatMap((i) => {
    const column = baziCase.columns[i];
    return column ? [{ pillar: COLS[i] ?? '', column }] : [];
  });
  // Branches have their own key, because two pillars can combine in both stems and branches, such
  // as 甲子 and 己丑.
  const branches = rel.type === 'he' && !isStem ? '_zhi' : '';
  // Pillars 0 and 1 that combine twice get `…_0_1_he` and `…_0_1_he_zhi`; a stem generating its
  // own branch in pillar 2 gets `…_t2_shengdown`.
  return {
    title: isInside ? name : REL_LABEL[rel.type],
    subtitle: rel.title,
    factLines: isInside
      ? ends.flatMap(({ pillar, column }) => insideLines(rel, pillar, column))
      : [
          rel.title,
          `柱位：${ends.map(({ pillar }) => pillar).join(' ↔ ')}`,
          ...ends.map(({ pillar, column }) => `${pillar}：${column.ganzhi}（${signOf(column)}）`),
          rizhu && `日主：${rizhu}（${wuxingOf(rizhu)}）`,
        ],
    brief: thinBrief('relation', name),
    keywords: chips([
      name,
      REL_LABEL[rel.type],
      ...ends.map(({ pillar }) => pillar),
      ...ends.map(({ column }) => signOf(column)),
      isStem ? '天干' : '地支',
    ]),
    cacheKey:
      `${uid}_bazi_rel_${isInside ? `t${rel.i}` : `${rel.i}_${rel.j}`}` +
      `_${rel.type}${rel.dir ?? ''}${branches}`,
    vocabKey: name,
  };
}

/** The name of the relation in the glossary. */
function relationName({ type, dir }: BaziRelTarget, isInside: boolean, isStem: boolean): string {
  // This goes first because `isStem` tells nothing inside a pillar. In 庚午 fire controls metal from
  // below, so `dir` is 'up' and the name 截脚.
  if (isInside) {
    if (type === 'ke') return dir === 'up' ? '截脚' : '盖头';
    return dir === 'up' ? '支生干' : '干生支';
  }
  if (type === 'he') return isStem ? '天干五合' : '六合';
  return NAMES[type] ?? REL_LABEL[type];
}

/**
 * Must match the keys of the glossary, or `thinBrief` answers that there is no entry. They can
 * differ from the titles: 六害 here is 相害 there. Types left out use their label.
 */
const NAMES: Readonly<Partial<Record<BaziRelTarget['type'], string>>> = {
  chong: '六冲',
  xing: '相刑',
  hai: '六害',
  po: '相破',
};

function insideLines({ title }: BaziRelTarget, pillar: string, column: PillarFacts): string[] {
  const { ganzhi, gan, zhi, hiddenGans, tenGod } = column;
  return [
    `${title} · ${pillar}`,
    `本柱：${ganzhi}（天干${gan}·${wuxingOf(gan)} / 地支${zhi}·${wuxingOf(zhi)}）`,
    `藏干：${listed(hiddenGans)} · 十神${tenGod}`,
  ];
}
