/*
 * Supplies the changed lines of a chart: the stored list if it has entries, else one derived from
 * the name of the changed hexagram and the time of the chart. Texts that are not derived stay
 * empty.
 */
import {
  calcLiuQin,
  ganZhiInfo,
  GUA_BY_NAME,
  type LiuYaoChart,
  xunKongOf,
  type YaoRecord,
  yaoGanZhiOf,
} from '@vondrel/liuyao';

const POSITIONS = [1, 2, 3, 4, 5, 6];

/** The lines of the changed hexagram. Before 1.0.0, charts were stored without them. */
export function bianYaoListOf(chart: LiuYaoChart): readonly YaoRecord[] {
  return chart.bianYaoList?.length > 0 ? chart.bianYaoList : deriveBianYaoList(chart);
}

function deriveBianYaoList({ benGua, bianGua, timeInfo }: LiuYaoChart): YaoRecord[] {
  const gua = bianGua && GUA_BY_NAME.get(bianGua.name);
  if (!gua) return [];
  return POSITIONS.map((pos) => {
    const ganZhi = yaoGanZhiOf(gua, pos);
    // For liuQin this element is compared with benGua.gongWuxing, so the changed lines are still
    // judged by the original hexagram.
    const { tiangan, dizhi, wuxing } = ganZhiInfo(ganZhi);
    return {
      pos,
      yin: bianGua.yao[pos - 1] === 0,
      moving: false,
      ganZhi,
      tiangan,
      dizhi,
      wuxing,
      naYin: '',
      liuQin: calcLiuQin(benGua.gongWuxing, wuxing),
      liuShen: '',
      isShi: bianGua.shiPos === pos,
      isYing: bianGua.yingPos === pos,
      kong: xunKongOf(timeInfo).includes(dizhi),
      wangShuai: '',
      fuShen: null,
      bianYao: null,
    };
  });
}
