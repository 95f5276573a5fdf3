/*
 * Turns a board and the detail of one palace into the text lines of the 宫辞 tab. buildGongCiModel
 * starts from placeholders and lays three groups over them in turn: lines about the whole board,
 * lines about the palace, and the line on where the centre lodges. An error in one group ends the
 * work there, is logged, and leaves the groups before it in place.
 */
import {
  calcPalaceJiXiong,
  juMethodLabel,
  type PalaceDetail,
  type QimenChart,
  qimenConfigChips,
  type QimenPlateConfig,
} from '@vondrel/qimen';
import { joinParts } from '../relations/relationTexts';

/** 宫辞: the board and one palace as lines of text. */
export interface GongCiModel {
  juLine: string;
  traceLine: string;
  timeLine: string;
  zhiFuLine: string;
  zhiShiLine: string;
  /** The rules in which the tab differs from the default. */
  chips: readonly string[];
  gongLine: string;
  patternsLine: string;
  changShengLine: string;
  anLine: string;
  centerLine: string;
}

export interface GongCiInput {
  chart: QimenChart;
  config: QimenPlateConfig | undefined;
  detail: PalaceDetail;
  showAnGan: boolean;
  showAnZhi: boolean;
  showChangSheng: boolean;
}

/**
 * A dash marks a line that could not be read, while an empty string stands for a line that may
 * rightly have nothing to say, such as one that is switched off.
 */
const EMPTY: GongCiModel = {
  juLine: '—',
  traceLine: '—',
  timeLine: '—',
  zhiFuLine: '—',
  zhiShiLine: '—',
  chips: [],
  gongLine: '—',
  patternsLine: '—',
  changShengLine: '',
  anLine: '',
  centerLine: '',
};

/** If the board lacks some fields, the lines that could be read are kept. */
export function buildGongCiModel(input: GongCiInput): GongCiModel {
  // The copy keeps EMPTY unchanged between calls. The chips array is shared by the copy, but it is
  // replaced below and not changed in place.
  const model = { ...EMPTY };
  try {
    // The board comes first because it needs no palace data, so its lines survive when palaceLines
    // throws. In that case all four palace lines keep their placeholders, since they are merged in
    // one go.
    Object.assign(model, boardLines(input.chart));
    model.chips = input.config ? qimenConfigChips(input.config) : [];
    Object.assign(model, palaceLines(input));
    model.centerLine = centerLineOf(input);
  } catch (error) {
    console.warn('[qimen] 宫辞数据读取失败（已降级展示）：', error);
  }
  return model;
}

function boardLines({ ju, trace, timeInfo, zhiFuZhiShi: duty }: QimenChart) {
  // Tests the type and not the truth of the value, so that a count of 0 still gets its text.
  const numberOf = (value: unknown, text: (value: number) => string) =>
    typeof value === 'number' && text(value);
  // A section that the board lacks adds no key at all, and so Object.assign leaves its placeholder
  // alone.
  const lines: Partial<GongCiModel> = {};
  if (ju) {
    lines.juLine = joinParts([
      ju.label,
      ju.method && `定局法 ${juMethodLabel(ju.method)}`,
      ju.chaoJie && `超接 ${ju.chaoJie}`,
      numberOf(ju.chaoJieDays, (days) => `超接天数 ${days}`),
      ju.fuTou && `符头 ${ju.fuTou}`,
      ju.note,
    ]);
  }
  if (trace) {
    // Elapsed hours become a count of two-hour periods that starts at 1: 0 hours gives 1, and 13
    // hours gives floor(6.5) + 1 = 7.
    lines.traceLine = joinParts([
      trace.jieQi && `节气 ${trace.jieQi}`,
      trace.yuan,
      numberOf(trace.daysFromJieQi, (days) => `距交节 ${days} 天`),
      numberOf(trace.hoursFromJieQi, (hours) => `交节后第 ${Math.floor(hours / 2) + 1} 个时辰`),
      trace.dun && (trace.dun === 'yang' ? '阳遁' : '阴遁'),
    ]);
  }
  if (timeInfo) {
    const { yearGanZhi, monthGanZhi, dayGanZhi, hourGanZhi } = timeInfo;
    lines.timeLine = joinParts([
      timeInfo.solar,
      timeInfo.lunar && `农历 ${timeInfo.lunar}`,
      [yearGanZhi, monthGanZhi, dayGanZhi, hourGanZhi].filter(Boolean).join(' '),
    ]);
  }
  if (duty) {
    const line = (name: string, to: number, from: number) =>
      joinParts([name, `落 ${to} 宫`, `原宫 ${from}`]);
    lines.zhiFuLine = line(duty.xing, duty.luoGong, duty.yuanGong);
    lines.zhiShiLine = line(duty.men, duty.menLuoGong, duty.menYuanGong);
  }
  return lines;
}

const VERDICT = { ji: '吉', xiong: '凶', ping: '平' };

function palaceLines(input: GongCiInput): Partial<GongCiModel> {
  const { detail, showAnGan, showAnZhi, showChangSheng } = input;
  const { gong: palace, patterns } = detail;
  const { changSheng, anGan, anZhi } = palace;
  // These come from the palace detail and show with or without 格局标记; only the part after the bar
  // depends on that option.
  const omens = patterns.map(({ type, label }) => `${type}（${label}）`);
  // A board has patterns only while 格局标记 is on.
  const onBoard = (palace.patterns ?? []).map(({ name }) => name);
  return {
    gongLine: joinParts([
      `${palace.gua}${palace.gong} 宫`,
      palace.element,
      palace.direction,
      palace.zhi?.length > 0 && `宫支 ${palace.zhi.join('/')}`,
      `吉凶 ${VERDICT[calcPalaceJiXiong(detail)]}（临时口径）`,
    ]),
    patternsLine:
      (joinParts(omens) || '无') +
      (onBoard.length > 0 ? ` ｜ 盘面格局：${onBoard.join('、')}` : ''),
    changShengLine: showChangSheng
      ? [
          changSheng?.tian && `天盘干 ${changSheng.tian}`,
          changSheng?.di && `地盘干 ${changSheng.di}`,
        ]
          .filter(Boolean)
          .join(' / ')
      : '',
    anLine: joinParts([
      showAnGan && anGan && `暗干 ${anGan}`,
      showAnZhi && anZhi && `暗支 ${anZhi}`,
    ]),
  };
}

function centerLineOf({ chart, config }: GongCiInput): string {
  // The kind of board is tested first, because on a 飞盘 board the centre does not lodge, whatever
  // centerGong says.
  if (chart.dish === 'FEIPAN') return '中宫寄宫：飞盘不寄宫';
  // What was applied to the board wins over the rules of the tab. If neither gives a value, or the
  // value has no case here, the default line is used.
  switch (chart.applied?.centerGong ?? config?.centerGong) {
    case 'none':
      return '中宫寄宫：不寄 —— 中宫干只在 5 宫显示，坤 2/艮 8 少一条克应；但值符/值使落中 5 时仍退回寄坤 2（排盘必需）';
    case 'gen8':
      return '中宫寄宫：艮 8（非默认口径）';
    case 'yin_yang':
      return '中宫寄宫：阳遁寄坤 2 / 阴遁寄艮 8（非默认口径）';
    default:
      return '中宫寄宫：坤 2（默认口径）';
  }
}
