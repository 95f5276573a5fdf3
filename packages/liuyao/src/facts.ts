import { xunKongOf } from './chart';
import { YAO_LABEL } from './relations';
import { LIU_QIN } from './rules';
import {
  type GuaInfo,
  type LiuYaoChart,
  SHEN_SHA_GROUPS,
  type ShenSha,
  type YaoRecord,
} from './types';

/** Ideographic spaces separate the columns, so that they line up in a block of text. */
const IS = '\u3000';

/**
 * A method without an entry is printed under its own key.
 */
const METHOD_LABEL: Readonly<Record<string, string>> = {
  ONLINE: '在线摇卦',
  NUMBER_1: '单数起卦',
  NUMBER_2: '双数起卦',
  TIME: '时间起卦',
  MANUAL: '手动排卦',
};

const YONG_HINT: Readonly<Record<string, string>> = {
  妻财: '求财/妻财之事',
  官鬼: '事业官运/疾病/竞争之事',
  父母: '父母长辈/房产/文书学业之事',
  子孙: '子女下属/平安/医药之事',
  兄弟: '兄弟朋友/合伙竞争之事',
};

export function yongHint(liuQin: string): string {
  return YONG_HINT[liuQin] ?? '';
}

/**
 * Both shapes are five characters long, since the gap of the yin line is one ideographic space.
 */
export function yaoSymbol(yin: boolean): string {
  return yin ? `━━${IS}━━` : '━━━━━';
}

function posName(pos: number): string {
  return YAO_LABEL[pos - 1] ?? '';
}

export function yaoLine(y: YaoRecord, showNaYin: boolean): string {
  const naYin = showNaYin && y.naYin ? `(${y.naYin})` : '';
  // Marks that don't apply are false and are filtered out before the join, so they leave no stray
  // spaces. The head still ends in a separator when no mark follows.
  const marks = [
    y.isShi && '世',
    y.isYing && '应',
    y.moving && (y.yin ? '×动' : '○动'),
    y.kong && '旬空',
  ].filter(Boolean);
  const hidden = y.fuShen ? `${IS}[伏神 ${y.fuShen.liuQin}${y.fuShen.ganZhi}]` : '';
  const changed = y.bianYao
    ? `${IS}→ 变 ${y.bianYao.liuQin}${y.bianYao.ganZhi}(${y.bianYao.yin ? '阴' : '阳'})`
    : '';
  const head = `${y.liuShen}${IS}${y.liuQin}${y.ganZhi}${naYin}${IS}${yaoSymbol(y.yin)}${IS}`;
  return `${head}${marks.join(' ')}${hidden}${changed}`;
}

/** The chart as lines of text, for the study chat and for exported documents. */
export function buildLiuYaoFacts(
  chart: LiuYaoChart,
  { showNaYin = false }: { showNaYin?: boolean } = {},
): string {
  // The blocks for 变卦 and 神煞 bring their own empty line at the end, so leaving one out doesn't
  // leave a double gap.
  return [
    ...castingLines(chart),
    '',
    ...benGuaLines(chart, showNaYin),
    '',
    ...(chart.bianGua ? [...bianGuaLines(chart, chart.bianGua), ''] : []),
    ...shenShaLines(chart.shenSha),
    ...summaryLines(chart),
  ].join('\n');
}

/** Before 1.0.0, charts were stored without a list of the moving lines. */
function castingLines(chart: LiuYaoChart): string[] {
  const { timeInfo, yaoList } = chart;
  const pillars = [
    timeInfo.yearGanZhi,
    timeInfo.monthGanZhi,
    timeInfo.dayGanZhi,
    timeInfo.hourGanZhi,
  ];
  const moving = yaoList.filter((yao) => yao.moving).map(({ pos }) => posName(pos));
  // An empty category drops its line, but an empty question is printed as （未填写）.
  return [
    '【起卦信息】',
    `占问：${chart.question || '（未填写）'}`,
    ...(chart.category ? [`占类：${chart.category}`] : []),
    `起卦时间：${timeInfo.solar}（农历 ${timeInfo.lunar}）`,
    `四柱：${pillars.join(' ')}`,
    `月建：${timeInfo.monthJian}${IS}日辰：${timeInfo.dayChen}${IS}旬空：${xunKongOf(timeInfo).join('') || '无'}`,
    `起卦方式：${METHOD_LABEL[chart.method] ?? chart.method}`,
    `动爻：${moving.join('、') || '无（静卦）'}`,
  ];
}

/**
 * The bracket stays open on purpose of the callers: 本卦 adds the element of its palace before
 * closing it, and 变卦 closes it at once.
 */
function guaTitle(gua: GuaInfo): string {
  return `${gua.name}（${gua.gong}宫·${gua.gongSeqName}${gua.heChong ? `·${gua.heChong}` : ''}`;
}

function benGuaLines(chart: LiuYaoChart, showNaYin: boolean): string[] {
  return [
    `【本卦】${guaTitle(chart.benGua)}，宫五行${chart.benGua.gongWuxing}）`,
    ['六神', '六亲纳甲', '爻象', '标记'].join(IS),
    ...chart.yaoList.toReversed().map((yao) => yaoLine(yao, showNaYin)),
  ];
}

function bianGuaLines(chart: LiuYaoChart, bianGua: GuaInfo): string[] {
  return [
    `【变卦】${guaTitle(bianGua)}）`,
    ['六亲纳甲', '爻象', '标记（变卦六亲按本卦宫配）'].join(IS),
    ...chart.yaoList.toReversed().map(({ pos, bianYao }) => {
      // A static line has no `bianYao`. The placeholder keeps six rows, level with those of 本卦.
      if (!bianYao) return '（静爻）';
      // `bianYao` doesn't carry 世 and 应, so they are read from the positions of 变卦.
      const mark = (bianGua.shiPos === pos ? '世' : '') + (bianGua.yingPos === pos ? '应' : '');
      return `${bianYao.liuQin}${bianYao.ganZhi}${IS}${yaoSymbol(bianYao.yin)}${IS}${mark}`;
    }),
  ];
}

/** Older saved charts lack some groups, or all. */
function shenShaLines(shenSha: Partial<ShenSha> | undefined): string[] {
  // The rows follow the order of `SHEN_SHA_GROUPS`. A group without items has no row, and without
  // any row the heading goes too.
  const rows = SHEN_SHA_GROUPS.flatMap((group) => {
    const items = shenSha?.[group] ?? [];
    if (items.length === 0) return [];
    return [`${group}：${items.map(({ name, value }) => name + value).join(' ')}`];
  });
  return rows.length > 0 ? ['【神煞】', ...rows, ''] : [];
}

function summaryLines(chart: LiuYaoChart): string[] {
  const { yaoList, benGua, bianGua } = chart;
  const present = [...new Set(yaoList.map((yao) => yao.liuQin))];
  const missing = LIU_QIN.filter((liuQin) => !present.includes(liuQin));
  const lines = ['【结构摘要】', `卦中六亲：${present.join('、')}`];
  if (missing.length > 0) {
    const hints = missing.map((liuQin) => `${liuQin}（${yongHint(liuQin)}）`);
    lines.push(`缺失六亲（以伏神论）：${hints.join('；')}`);
    const hidden = yaoList.flatMap(({ pos, fuShen }) =>
      fuShen ? [`${posName(pos)}伏 ${fuShen.liuQin}${fuShen.ganZhi}`] : [],
    );
    if (hidden.length > 0) lines.push(`伏神：${hidden.join('，')}`);
  }
  const marked: [label: string, yao: YaoRecord | undefined][] = [
    ['世爻', yaoList.find((yao) => yao.isShi)],
    ['应爻', yaoList.find((yao) => yao.isYing)],
  ];
  // A label whose line isn't found is skipped, and an empty strength is shown as a dash.
  for (const [label, yao] of marked) {
    if (yao) {
      const strength = yao.wangShuai || '—';
      lines.push(`${label}：${posName(yao.pos)} ${yao.liuQin}${yao.ganZhi}（${strength}）`);
    }
  }
  const relation = (gua: GuaInfo): string => gua.heChong || '非合非冲';
  const changed = bianGua ? `${IS}变卦${relation(bianGua)}` : '';
  lines.push(`卦级关系：本卦${relation(benGua)}${changed}`);
  return lines;
}
