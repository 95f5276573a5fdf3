/*
 * Turns a chart into text for display and for copying. The small helpers format names, places and
 * pillars, and chartText joins them into one block with a row for each line of the hexagram.
 */
import {
  type GuaInfo,
  type LiuYaoChart,
  xunKongOf,
  YAO_LABEL,
  type YaoRecord,
} from '@vondrel/liuyao';

/** 艮·归魂, with 六合 or 六冲 when it is one. */
export const guaPlace = ({ gong, gongSeqName, heChong }: GuaInfo, dot = ' · '): string =>
  `${gong}·${gongSeqName}${heChong && dot + heChong}`;

/** 山风蛊 → 山天大畜 */
export const guaNames = ({ benGua, bianGua }: LiuYaoChart): string =>
  bianGua ? `${benGua.name} → ${bianGua.name}` : benGua.name;

/**
 * The placeholder names 占问 itself; chartText uses a shorter one because its row already has that
 * label.
 */
export const questionOf = (chart: LiuYaoChart): string =>
  chart.question?.trim() || '（未填写占问）';

/** Reads the lines themselves: before 1.0.0, charts were stored without a list of moving ones. */
export const movingNames = ({ yaoList }: LiuYaoChart): string =>
  yaoList
    .filter(({ moving }) => moving)
    .map(({ pos }) => YAO_LABEL[pos - 1])
    .join('、') || '无（静卦）';

export function ganZhiOf({ timeInfo }: LiuYaoChart): string {
  const { yearGanZhi, monthGanZhi, dayGanZhi, hourGanZhi } = timeInfo;
  // Joining turns a missing pillar into an empty string, so an old chart without the day still
  // gives text.
  return [yearGanZhi, monthGanZhi, dayGanZhi, hourGanZhi].join(' ');
}

/** The hexagram as lines of text, to be pasted elsewhere. */
export function chartText(chart: LiuYaoChart): string {
  // The list runs from 初爻 up, while the text has 六爻 on top, hence the reversed copy, which leaves
  // the chart unchanged.
  const { question, timeInfo, benGua, bianGua, yaoList } = chart;
  const gua = (info: GuaInfo) => `${info.name}（${guaPlace(info, '·')}）`;
  return [
    `占问：${question?.trim() || '（未填写）'}`,
    `时间：${timeInfo.solar}（${timeInfo.lunar}）`,
    `干支：${ganZhiOf(chart)}（旬空 ${xunKongOf(timeInfo).join('')}）`,
    `本卦：${gua(benGua)}`,
    ...(bianGua ? [`变卦：${gua(bianGua)}`] : []),
    ...yaoList.toReversed().map(yaoText),
  ].join('\n');
}

function yaoText(yao: YaoRecord): string {
  const { bianYao } = yao;
  // A line that is neither 世 nor 应 and does not move gives three false entries, which are filtered
  // out before joining.
  const marks = [yao.isShi && '世', yao.isYing && '应', yao.moving && (yao.yin ? '×动' : '○动')];
  const fields = [
    YAO_LABEL[yao.pos - 1],
    yao.liuShen,
    yao.liuQin + yao.ganZhi,
    marks.filter(Boolean).join(' '),
  ];
  const changed = bianYao ? `  →  ${bianYao.liuQin}${bianYao.ganZhi}` : '';
  return fields.join('  ') + changed;
}
