/*
 * Gathers what can be said of one palace and draws a verdict from it. `palaceDetailOf` finds the
 * palace or a blank one, has `palaceReadingOf` collect the 克应 and patterns, and then hands that
 * reading to `buildEdges`. `calcPalaceJiXiong` needs only part of such a detail and ignores the
 * edges. The centre's lodging palace matters throughout, since it gains a further 克应 from the
 * centre's earth stem.
 */
import { configOf, fanYinOf, fuYinOf, monthOf, palaceOf } from './board';
import { jiXingRowOf, ruMuBasisText } from './jiXingRuMu';
import { derivedGanPairKeYing, ganGanKeYingOf, starDoorKeYingOf } from './keYing';
import { kongWangNote } from './palaceNotes';
import { GONG_INFO, gongTagOf } from './palaces';
import { buildEdges, menGongSiXiangOf, sortByDominant } from './relations';
import type {
  JiXiong,
  KeYingHit,
  Maybe,
  PalaceDetail,
  PalacePattern,
  QimenChart,
  QimenPalace,
  WangShuaiConfig,
} from './types';
import { resolveCenterGong } from './zhuanPan';

/** A palace without a plate, for a board that lacks it. */
export function emptyPalaceOf(gong: number): QimenPalace {
  // A number without an entry is described like the centre, 中 and 土, but with no direction and no
  // branches.
  const { gua, direction, element, zhi } = GONG_INFO[gong] ?? {
    gua: '中',
    direction: '',
    element: '土',
    zhi: [],
  };
  // `zhi` is copied so that changing this palace can't alter the shared table.
  return {
    gong,
    gua,
    direction,
    element,
    zhi: [...zhi],
    shen: null,
    xing: null,
    men: null,
    tianGan: null,
    diGan: null,
    jiGong: null,
    anGan: null,
    anZhi: null,
    isZhiFu: false,
    isZhiShi: false,
    kongWang: false,
    kongSources: [],
    maXing: [],
    jiXiong: 'ping',
  };
}

/** The palace where the centre lodges. Boards saved before 1.0.0 may not name it. */
export function resolveJiGongOf(chart: Maybe<QimenChart>): number | undefined {
  const center = palaceOf(chart, 5);
  // A `jiGong` of null is an answer, namely that the centre lodges nowhere, and must not reach the
  // fallback below. Only a missing field or a missing centre is worked out again from the rule and
  // the 遁.
  if (center && 'jiGong' in center) return center.jiGong ?? undefined;
  return resolveCenterGong(chart?.applied?.centerGong ?? 'kun2', chart?.ju?.dun ?? 'yang');
}

/** The centre's earth stem under the heaven stem of the palace it lodges with. */
function jiKeYingHitOf(chart: Maybe<QimenChart>, palace: QimenPalace): KeYingHit | undefined {
  const center = palaceOf(chart, 5);
  if (!center || palace.gong === 5 || palace.gong !== resolveJiGongOf(chart)) return undefined;
  // With 乙 above in palace 2, 壬 as the centre's earth stem and the centre lodging in 2, this looks
  // up 乙 over 壬.
  const item = ganGanKeYingOf(palace.tianGan ?? center.tianGan, center.diGan);
  return item && { kind: 'GAN_GAN', item, from: 'ji' };
}

export function patternsOf(chart: Maybe<QimenChart>, palace: QimenPalace): PalacePattern[] {
  const { gong, ruMu } = palace;
  const tag = gongTagOf(gong);
  const patterns: PalacePattern[] = [];
  // For patterns that follow from the board itself; 击刑 and 入墓 are pushed directly because they
  // carry another `source`.
  const derived = (type: string, label: string, note: string) =>
    patterns.push({ type, label, note, source: 'DERIVED' });

  const jiXing = jiXingRowOf(palace.tianGan, gong);
  if (jiXing) {
    patterns.push({
      type: '击刑',
      label: `击刑·${jiXing.yi}落${tag}`,
      note: `六仪击刑：${jiXing.note}`,
      source: 'UNVERIFIED',
    });
  }
  if (ruMu) {
    patterns.push({
      type: '入墓',
      label: `入墓·${ruMu.qi}落${tag}`,
      note: `三奇入墓（${ruMuBasisText(ruMu.bases)}）：${ruMu.qi}奇落${gong}宫（墓支${ruMu.zhi}），才力被掩`,
      source: 'UNVERIFIED',
    });
  }
  const siXiang = menGongSiXiangOf(palace.men, gong);
  // Other relations between door and palace leave no pattern. The type stays 迫 while the label
  // reads 门迫, and `HARD_XIONG` matches the type; 制 is not in that list, so it doesn't make a
  // palace bad.
  if (siXiang?.type === '迫' || siXiang?.type === '制') {
    derived(siXiang.type, `门${siXiang.type}`, siXiang.note);
  }
  if (palace.kongWang) derived('空亡', '空亡', kongWangNote(palace));

  // 伏吟 and 反吟 concern the whole board, so they are repeated in the patterns of whichever palace is
  // asked for. Stars and doors are tested apart and may both add an entry of the same type.
  const fuYin = fuYinOf(chart);
  if (fuYin.xing) derived('伏吟', '伏吟（九星）', '九星各归本宫 ⇒ 盘级伏吟');
  if (fuYin.men) derived('伏吟', '伏吟（八门）', '八门各归本宫 ⇒ 盘级伏吟');
  const fanYin = fanYinOf(chart);
  if (fanYin.xing) derived('反吟', '反吟（九星）', '九星落对冲宫 ⇒ 盘级反吟');
  if (fanYin.men) derived('反吟', '反吟（八门）', '八门落对冲宫 ⇒ 盘级反吟');
  return sortByDominant(patterns);
}

/** The 克应 and the bad patterns of a palace, from which its verdict follows. */
export function palaceReadingOf(
  chart: Maybe<QimenChart>,
  palace: QimenPalace,
): Omit<PalaceDetail, 'gong' | 'edges'> {
  const { tianGan, diGan, men, xing } = palace;
  const ganGan = ganGanKeYingOf(tianGan, diGan);
  const ganDoor = derivedGanPairKeYing('GAN_DOOR', tianGan, men);
  const ganStar = derivedGanPairKeYing('GAN_STAR', tianGan, xing);
  const starDoor = starDoorKeYingOf(xing, men);
  // Lookups without a result are dropped, so the list may be empty.
  const own = [ganGan, ganDoor, ganStar, starDoor].flatMap((item): KeYingHit[] =>
    item ? [{ kind: item.kind, item, from: 'self' }] : [],
  );
  // Kept apart from the palace's own hits by `from: 'ji'`, which `calcPalaceJiXiong` filters on.
  const lodged = jiKeYingHitOf(chart, palace);
  return {
    ganGan,
    ganDoor,
    ganStar,
    starDoor,
    patterns: patternsOf(chart, palace),
    keYingHit: lodged ? [...own, lodged] : own,
  };
}

/** Everything that the engine says about one palace. */
export function palaceDetailOf(
  chart: Maybe<QimenChart>,
  gong: number,
  config?: WangShuaiConfig,
): PalaceDetail {
  const palace = palaceOf(chart, gong) ?? emptyPalaceOf(gong);
  const reading = palaceReadingOf(chart, palace);
  // Comes after the reading because the edges are built from it.
  const edges = buildEdges(chart, palace, configOf(chart, config), monthOf(chart), reading);
  // `gong` holds the whole palace here, not its number.
  return { gong: palace, ...reading, edges };
}

/**
 * These must be spelled exactly like the `type` values that `patternsOf` pushes, or a bad pattern
 * no longer counts.
 */
const HARD_XIONG: readonly string[] = ['击刑', '入墓', '迫', '空亡'];

/**
 * A provisional rule, which the page shows as such: 空亡, 击刑, 入墓 and 门迫 make a palace bad. Without
 * them, one good 克应 from the tables makes it good.
 */
export function calcPalaceJiXiong(detail: Partial<PalaceDetail> | undefined): JiXiong {
  const { patterns = [], keYingHit = [], ganGan, starDoor } = detail ?? {};
  // Checked first, so 空亡 outweighs a good 克应.
  if (patterns.some(({ type }) => HARD_XIONG.includes(type))) return 'xiong';
  const lodged = keYingHit.filter(({ from }) => from === 'ji').map(({ item }) => item);
  // `ganDoor` and `ganStar` have no say. A bad 克应 alone gives `ping`, as does an undefined detail.
  return [ganGan, starDoor, ...lodged].some((item) => item?.jiXiong === 'ji') ? 'ji' : 'ping';
}
