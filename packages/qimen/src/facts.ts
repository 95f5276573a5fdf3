/*
 * Turns a saved board into plain lines of text. buildQimenFacts wraps the unknown value in a
 * Reader, works out the 旺衰 rules and the element of the month once, and passes them to the
 * functions that write the sections. An absent value travels as an empty string: labelled drops
 * the label along with it, and section drops a heading that has no line left. The order of the
 * calls is the order of the text. factsForChart takes the same path, with the display switches
 * read from the settings.
 */
import { starWuXingOf } from './board';
import { CN_NUM, GAN_WUXING, xunShouOf, ZHI_WUXING } from './ganZhi';
import { MEN_WUXING } from './keYing';
import { GONG_INFO, gongTagOf } from './palaces';
import { qimenOn, type QimenSettings } from './settings';
import { QIMEN_DISH_LABELS, QIMEN_JU_METHOD_LABELS } from './settingValues';
import type { AnGanMethod, CenterGong, GodStyle, TianQin, WangShuaiConfig } from './types';
import {
  isCustomWangShuai,
  normalizeWangShuaiConfig,
  REL_KEYS,
  type WangShuaiSubject,
  wangShuaiWord,
} from './wangShuai';

/**
 * The board as lines of text, for the study chat and for exported documents. It reads every board
 * that was ever saved: a field may be missing or of another type.
 */

export interface QimenFactsOptions {
  /** Used in place of the board's own rules. */
  wangShuai?: WangShuaiConfig;
  /**
   * Changes only the 中宫寄宫 line; the palaces are still printed as they were saved.
   */
  centerGong?: CenterGong;
  /**
   * Left out, the palaces are shown; only false drops them.
   */
  includePalaces?: boolean;
  /**
   * Only false hides 旺衰, both the line in 【口径】 and the words in each palace.
   */
  includeWangShuai?: boolean;
  /**
   * Shown unless false, whereas 暗支 and 长生 below appear only if their switch is true.
   */
  showAnGan?: boolean;
  showAnZhi?: boolean;
  showChangSheng?: boolean;
  /**
   * Left out, the board's saved choice applies. It sets the wording of the 宫辞用字 line and leaves
   * the names in the palace rows alone.
   */
  showPalaceHintFullName?: boolean;
}

/**
 * Keyed by plain string because saved codes are looked up in it, and those may be unknown here.
 * Each lookup of a saved code therefore brings its own fallback.
 */
type Labels = ReadonlyMap<string, string>;

const JIA_LABEL: Labels = new Map([
  ['SHI', '时家'],
  ['RI', '日家'],
  ['YUE', '月家'],
  ['NIAN', '年家'],
  ['KE', '刻家'],
]);
const JU_METHOD_LABEL: Labels = new Map(
  [...QIMEN_JU_METHOD_LABELS].map(([method, label]) => [method, `${label}法`]),
);
/**
 * The Record type demands a text for each member of the union, so a new setting value without a
 * label fails to compile.
 */
const labels = <Value extends string>(texts: Record<Value, string>): Labels =>
  new Map(Object.entries(texts));
const AN_GAN_LABEL = labels<AnGanMethod>({
  MEN_DI_PAN: '八门地盘本位',
  FEI_GONG: '飞宫法（时干加值使门，阴阳遁皆顺飞）',
  GONG_FROM8: '固定从 8 宫起（兼容口径）',
  NONE: '不排暗干',
});
const GOD_STYLE_LABEL = labels<GodStyle>({
  gouchen_zhuque: '恒用勾陈／朱雀',
  baihu_xuanwu: '恒用白虎／玄武',
  yin_yang_split: '阳遁勾陈朱雀／阴遁白虎玄武（主流）',
});
const CENTER_GONG_LABEL = labels<CenterGong>({
  kun2: '寄坤2宫（默认）',
  gen8: '寄艮8宫',
  yin_yang: '阳遁寄坤2／阴遁寄艮8',
  none: '不寄（值符/值使仍退寄坤2）',
});
const TIAN_QIN_LABEL = labels<TianQin>({
  with_rui: '天芮·天禽同宫（默认）',
  qin_rui_in_kun: '坤2写禽芮',
  qin_only: '只出天禽',
});
const WANG_SHUAI_PRESET_LABEL: Labels = new Map([
  ['month_wuxing', 'month_wuxing（通行旺相休囚死）'],
  ['star_9', 'star_9（奇门专用旺相休囚废）'],
]);
/**
 * The keys are field names of the saved maXing record, and their order here is the order in the
 * 【马星】 line.
 */
const MA_LABEL: Labels = new Map([
  ['yiMa', '驿马'],
  ['tianMa', '天马'],
  ['dingMa', '丁马'],
  ['yearMa', '年马'],
  ['dayMa', '日马'],
]);

/** A stored record, read field by field. */
class Reader {
  /**
   * False for null, arrays and primitives. Such a reader has no fields, so each getter returns its
   * empty default.
   */
  readonly present: boolean;
  private readonly fields: Readonly<Record<string, unknown>>;

  constructor(value: unknown) {
    this.present = typeof value === 'object' && value !== null && !Array.isArray(value);
    this.fields = this.present ? (value as Readonly<Record<string, unknown>>) : {};
  }

  text(key: string): string {
    const value = this.fields[key];
    return typeof value === 'string' ? value : '';
  }

  /**
   * NaN, the infinities and numbers saved as text, such as "3", count as missing.
   */
  number(key: string): number | undefined {
    const value = this.fields[key];
    return typeof value === 'number' && Number.isFinite(value) ? value : undefined;
  }

  /**
   * Only a stored true counts; 1 or "true" reads as off.
   */
  isOn(key: string): boolean {
    return this.fields[key] === true;
  }

  /**
   * Never returns undefined, so calls can be chained through a missing record: its fields simply
   * read as empty.
   */
  record(key: string): Reader {
    return new Reader(this.fields[key]);
  }

  list(key: string): readonly unknown[] {
    const value = this.fields[key];
    return Array.isArray(value) ? value : [];
  }

  texts(key: string): string[] {
    return this.list(key).filter((value) => typeof value === 'string' && value !== '') as string[];
  }

  /**
   * For values whose type the caller checks itself.
   */
  raw(key: string): unknown {
    return this.fields[key];
  }
}

/** Joins the parts that are not empty. */
const joined = (parts: readonly string[], separator: string): string =>
  parts.filter(Boolean).join(separator);

/**
 * Passes emptiness on: without a value there is no label either, which lets joined and section
 * filter the part out.
 */
const labelled = (label: string, value: string): string => (value ? label + value : '');

/**
 * Prints the text and the stored code, as in 暗干取法：八门地盘本位（MEN_DI_PAN）. An unknown code stands in
 * for its own text and so appears twice. An empty code gives an empty line.
 */
const coded = (label: string, labels: Labels, code: string): string =>
  labelled(label, code && `${labels.get(code) ?? code}（${code}）`);

/** The heading and the lines that are not empty; nothing if all are. */
function section(heading: string, lines: readonly string[]): string[] {
  const present = lines.filter(Boolean);
  return present.length > 0 ? [heading, ...present] : [];
}

/**
 * A missing number and one without an entry in GONG_INFO both become a dash, so gongTagOf is
 * called only for known palaces.
 */
const gongLabel = (gong: number | undefined): string =>
  gong !== undefined && GONG_INFO[gong] ? `${gongTagOf(gong)}宫` : '—';

const minimalFacts = '奇门遁甲 · 时家转盘';

/**
 * Returns an empty text if the value is no board, and one line if the board cannot be described.
 */
export function buildQimenFacts(value: unknown, opts: QimenFactsOptions = {}): string {
  const chart = new Reader(value);
  if (!chart.present) return '';
  // One throw in any section discards the whole text, also the sections already written, and
  // leaves only the minimal line.
  try {
    // Rules given by the caller win over the stored ones. Both are normalized first, since the
    // stored value can have any shape.
    const stored = chart.record('applied').raw('wangShuai');
    const config = normalizeWangShuaiConfig(opts.wangShuai ?? stored);
    // The second character of the month pillar is its branch: 甲子 gives 子, and so the element 水.
    // Without a pillar the month stays empty and the 月令 line drops out.
    const monthZhi = chart.record('timeInfo').text('monthGanZhi').charAt(1);
    const month = ZHI_WUXING.get(monthZhi) ?? '';
    return [
      titleOf(chart),
      ...timeSectionOf(chart.record('timeInfo'), month),
      ...juSectionOf(chart),
      ...xunSectionOf(chart),
      ...maSectionOf(chart.record('maXing')),
      ...zhiFuSectionOf(chart.record('zhiFuZhiShi')),
      ...kouJingSectionOf(chart, opts, config),
      ...(opts.includePalaces === false ? [] : palaceRowsOf(chart, opts, config, month)),
    ].join('\n');
  } catch {
    return minimalFacts;
  }
}

function titleOf(chart: Reader): string {
  const jia = JIA_LABEL.get(chart.text('jia')) ?? '时家';
  const dish = QIMEN_DISH_LABELS.get(chart.text('dish')) ?? '转盘';
  // A 阴盘 board shows that word in place of its dish name.
  return `奇门遁甲 · ${jia}${chart.isOn('yinPan') ? '阴盘' : dish}`;
}

function timeSectionOf(time: Reader, month: string): string[] {
  const pillars = ['yearGanZhi', 'monthGanZhi', 'dayGanZhi', 'hourGanZhi'].map((key) =>
    time.text(key),
  );
  return section('【起局】', [
    labelled('起局时刻：', time.text('solar')),
    labelled('农历：', time.text('lunar')),
    labelled('四柱：', joined(pillars, ' ')),
    labelled('月令：', month && `${month}（${time.text('monthGanZhi')}月）`),
  ]);
}

function jieQiLine(time: Reader): string {
  const name = time.text('jieQi');
  const moment = time.text('jieQiTime');
  if (!name && !moment) return '';
  const days = time.number('daysFromJieQi');
  // A negative count means that the moment lies before the term: −2 is written as 早于交节 2 天, and 3
  // as 距 3 天.
  const distance = days === undefined ? '' : days < 0 ? `早于交节 ${-days} 天` : `距 ${days} 天`;
  const bracket = joined([moment, distance], '，');
  return `节气：${name || '未知'}${bracket && `（${bracket}）`}`;
}

function juSectionOf(chart: Reader): string[] {
  const ju = chart.record('ju');
  if (!ju.present) return [];
  const dun = ju.text('dun') === 'yin' ? '阴' : '阳';
  // Spells the bureau for boards saved without a label: yin, 3 and 中元 give 阴遁三局 中元. Any dun other
  // than yin reads as 阳, and a number outside 1 to 9 leaves its place blank.
  const spelt = `${dun}遁${CN_NUM[ju.number('number') ?? 0] ?? ''}局${labelled(' ', ju.text('yuan'))}`;
  // The method saved with the bureau comes first here; kouJingSectionOf asks the applied rules
  // first.
  const method = ju.text('method') || chart.record('applied').text('juMethod');
  const days = ju.number('chaoJieDays');
  const chaoJie = ju.text('chaoJie');
  return section('【定局】', [
    jieQiLine(chart.record('timeInfo')),
    `局：${ju.text('label') || spelt}`,
    labelled('符头：', ju.text('fuTou')),
    labelled('取局法：', JU_METHOD_LABEL.get(method) ?? method),
    labelled('超接：', chaoJie && chaoJie + (days === undefined ? '' : `（${days} 天）`)),
    labelled('定局说明：', ju.text('note')),
  ]);
}

function xunSectionOf(chart: Reader): string[] {
  const yi = chart.text('xunShou');
  // Worked out from the hour pillar and not read from the board: 乙丑 belongs to 甲子, so a saved 戊
  // gives 旬首：戊（甲子旬）. Either half may be absent without losing the other.
  const head = xunShouOf(chart.record('timeInfo').text('hourGanZhi'));
  const kong = chart.record('xunKong');
  return section('【旬与空亡】', [
    yi || head ? `旬首：${yi || '（缺）'}${head && `（${head}旬）`}` : '',
    joined(
      [
        labelled('日空：', kong.texts('day').join('')),
        labelled('时空：', kong.texts('hour').join('')),
      ],
      '／',
    ),
  ]);
}

function maSectionOf(maXing: Reader): string[] {
  const horses = [...MA_LABEL].map(([key, label]) => labelled(`${label}：`, maXing.text(key)));
  return section('【马星】', [joined(horses, '／')]);
}

function zhiFuSectionOf(duty: Reader): string[] {
  // A name or a target palace is enough for a line. The missing name then shows as （缺）, a missing
  // palace as a dash.
  const line = (label: string, name: string, from: string, to: string): string =>
    duty.text(name) || duty.number(to) !== undefined
      ? `${label}：${duty.text(name) || '（缺）'}（原宫${gongLabel(duty.number(from))} → 落宫${gongLabel(duty.number(to))}）`
      : '';
  return section('【值符值使】', [
    line('值符', 'xing', 'yuanGong', 'luoGong'),
    line('值使', 'men', 'menYuanGong', 'menLuoGong'),
  ]);
}

/** 口径: the rules that the board was built with. */
function kouJingSectionOf(
  chart: Reader,
  opts: QimenFactsOptions,
  config: WangShuaiConfig,
): string[] {
  const applied = chart.record('applied');
  const method = applied.text('juMethod') || chart.record('ju').text('method');
  // Read raw because a missing switch must differ from false: only a real boolean produces the
  // line below.
  const fullName = opts.showPalaceHintFullName ?? applied.raw('palaceHintFullName');
  return section('【口径】', [
    coded('取局法：', JU_METHOD_LABEL, method),
    coded('暗干取法：', AN_GAN_LABEL, applied.text('anGanMethod')),
    // These three rules do not apply to 飞盘, which flies through the centre.
    ...(chart.text('dish') === 'FEIPAN'
      ? []
      : [
          coded('八神用字：', GOD_STYLE_LABEL, applied.text('godStyle')),
          coded('中宫寄宫：', CENTER_GONG_LABEL, opts.centerGong ?? applied.text('centerGong')),
          coded('天禽口径：', TIAN_QIN_LABEL, applied.text('tianQin')),
        ]),
    typeof fullName === 'boolean' ? `宫辞用字：${fullName ? '神/门/星用全名' : '用简称'}` : '',
    opts.includeWangShuai === false ? '' : wangShuaiLineOf(config),
  ]);
}

const CUSTOM = '（自定义口径）';

function wangShuaiLineOf(config: WangShuaiConfig): string {
  // One group for each subject, its words in the order of REL_KEYS, so the line shows the whole
  // mapping and not just the name of the preset.
  const { star, door, gan } = config.bySubject;
  const words = [
    ['星', star],
    ['门', door],
    ['干', gan],
  ] as const;
  const detail = words.map(
    ([label, map]) => `${label} ${REL_KEYS.map((key) => map[key]).join('')}`,
  );
  const head = isCustomWangShuai(config)
    ? gan.tongWo + CUSTOM
    : WANG_SHUAI_PRESET_LABEL.get(config.preset);
  return `旺衰：${head}｜${detail.join(' / ')}`;
}

function palaceRowsOf(
  chart: Reader,
  opts: QimenFactsOptions,
  config: WangShuaiConfig,
  month: string,
): string[] {
  // Each entry is wrapped, even null or a number; the filter then drops those that are no record.
  const palaces = chart.list('palaces').map((value) => new Reader(value));
  const lines = palaces
    .filter(({ present }) => present)
    .map((palace, i) =>
      [
        palaceHeadOf(palace, palace.number('gong') ?? i + 1),
        labelled(' ｜ ', ganPartOf(palace, opts)),
        marksOf(palace),
        opts.includeWangShuai === false
          ? ''
          : labelled(' ｜ 旺衰：', palaceWangShuaiOf(palace, config, month)),
        opts.showChangSheng === true ? labelled(' ｜ 长生：', changShengPartOf(palace)) : '',
      ].join(''),
    );
  return section('【九宫】', lines);
}

function palaceHeadOf(palace: Reader, gong: number): string {
  // An unknown number is still printed, but without direction and element.
  const info = GONG_INFO[gong];
  const place = info ? `${gongLabel(gong)}·${info.direction}·${info.element}` : `${gong}宫`;
  const names = joined([palace.text('shen'), palace.text('xing'), palace.text('men')], ' · ');
  return `【${place}】${names || '（中宫·无神星门）'}`;
}

function ganPartOf(palace: Reader, opts: QimenFactsOptions): string {
  return joined(
    [
      labelled('天盘', palace.text('tianGan')),
      labelled('地盘', palace.text('diGan')),
      opts.showAnGan === false ? '' : labelled('暗干', palace.text('anGan')),
      opts.showAnZhi === true ? labelled('暗支', palace.text('anZhi')) : '',
    ],
    ' / ',
  );
}

function marksOf(palace: Reader): string {
  // Tested against undefined, not for truth, so that the presence of the number alone decides
  // whether the mark appears.
  const jiGong = palace.number('jiGong');
  const marks = joined(
    [
      palace.isOn('isZhiFu') ? '值符' : '',
      palace.isOn('isZhiShi') ? '值使' : '',
      palace.isOn('kongWang') ? '空亡' : '',
      labelled('马星:', palace.texts('maXing').join('')),
      jiGong === undefined ? '' : `寄自${gongLabel(jiGong)}`,
    ],
    ' ',
  );
  // The brackets appear only around at least one mark, so an ordinary palace gets nothing.
  return marks && ` 〔${marks}〕`;
}

function palaceWangShuaiOf(palace: Reader, config: WangShuaiConfig, month: string): string {
  // A name with no known element or no word gives an empty part, so a palace without a door still
  // shows its star and stem.
  const word = (label: string, subject: WangShuaiSubject, element: string | undefined): string =>
    labelled(`${label} `, wangShuaiWord(subject, element, month, config) ?? '');
  const words = joined(
    [
      word('星', 'star', starWuXingOf(palace.text('xing'))),
      word('门', 'door', MEN_WUXING.get(palace.text('men'))),
      word('干', 'gan', GAN_WUXING.get(palace.text('tianGan'))),
    ],
    '／',
  );
  return words && words + (isCustomWangShuai(config) ? CUSTOM : '');
}

function changShengPartOf(palace: Reader): string {
  const stages = palace.record('changSheng');
  // The stem names the part, as in 天盘乙 before its stage. If the stem is missing, 干 takes its
  // place; if the stage is missing, the part goes.
  const part = (side: string, gan: string, stage: string): string =>
    labelled(`${side}${palace.text(gan) || '干'} `, stages.text(stage));
  return joined([part('天盘', 'tianGan', 'tian'), part('地盘', 'diGan', 'di')], '／');
}

/** The text with the display switches of the current settings. */
export function factsForChart(chart: unknown, settings: QimenSettings): string {
  // Passes neither wangShuai nor centerGong, so those lines follow the rules saved with the board.
  // The palaces are included by default.
  return buildQimenFacts(chart, {
    includeWangShuai: qimenOn(settings, 'qimen.showWangShuai'),
    showAnGan: qimenOn(settings, 'qimen.board.anGan'),
    showAnZhi: qimenOn(settings, 'qimen.showAnZhi'),
    showChangSheng: qimenOn(settings, 'qimen.showChangSheng'),
    showPalaceHintFullName: qimenOn(settings, 'qimen.palaceHintFullName'),
  });
}
