/*
 * Holds the labels, choice texts and notes of the Zi Wei chart settings as plain data, grouped by
 * tab. Each inner key is the key of a setting, and its entry says how the row reads. Where an
 * entry has `texts`, these map each value of the setting to the words shown for it; an entry
 * without them has just a label and perhaps a note. No setting is read or written here. The
 * exported constant is the same object under a stricter type, built from the literal keys of the
 * table and from ZiweiSettingKey, so a change to the settings has to be matched here.
 */
import type { ZiweiSettingKey } from '../../../settings/table';
import type { Complete, Rows } from '../SettingRows';

/**
 * `satisfies` checks the shape but keeps the literal keys; an annotation with Record<string, Rows>
 * would widen them to string and leave `Complete` nothing exact to work with. The group decides
 * the tab, not the key: 'mingpan.starAllBlack' stands under `sihua` without naming it. The keys in
 * `texts` are values, so 中 for the line width stands for '1.5', and renaming one would detach its
 * text from the value. In `schools` the two choices of each stem differ in the third star, 科: for
 * 甲 it is 武 with LPWY and 曲 with LPQY.
 */
const ROWS = {
  style: {
    'mingpan.type': {
      label: '默认类型',
      texts: { sanhe: '三合', sihua: '四化', feixing: '飞星' },
      note: '新建/打开紫微盘默认进入的盘型（修改即时生效）',
    },
  },
  common: {
    'mingpan.zishi': {
      label: '晚子时(23-24点)',
      texts: { currentDay: '视为当日', nextDay: '视为次日' },
    },
    'mingpan.leapMonth': {
      label: '闰月',
      texts: { currentMonth: '视为当月', nextMonth: '视为下月', middleMonth: '月中分界' },
    },
    'mingpan.showFeiGong': { label: '显示飞宫四化' },
    'mingpan.showFeiGongLie': { label: '显示飞宫四化线' },
    'mingpan.sanFangShowSpecial': { label: '三方四正显示特效', note: '点击宫位时高亮三方四正' },
  },
  sanhe: {
    'mingpan.sanhe.showzihua': { label: '显示自化标识', note: '三合盘向心/离心自化线' },
    'mingpan.sanhe.zihuaMark': {
      label: '自化线标识',
      texts: { none: '不显示', letter: '字母', hanzi: '汉字' },
      note: '三合盘自化线端点标注（默认不显示）',
    },
    'mingpan.sanhe.showZhuanGong': {
      label: '显示转宫',
      note: '点击宫位后其他宫显示转宫名（如 夫之兄/夫之夫）',
    },
    'mingpan.sanhe.showliuyao': { label: '显示流耀' },
    'mingpan.sanhe.showzayao': { label: '显示小星' },
    'mingpan.sanhe.showLaiYin': {
      label: '显示来因宫',
      note: '来因标签显示在身宫左侧（默认不显示，即时生效）',
    },
    'mingpan.sanhe.showxiaoxian': {
      label: '显示小限',
      note: '三合盘面显示小限命宫、小限兄弟等（默认开启，即时生效）',
    },
  },
  sihua: {
    'mingpan.sihua.showGod': { label: '显示神煞' },
    'mingpan.sihua.showMingSihua': {
      label: '显示命宫四化',
      note: '四化盘星曜的命宫四化标注（默认显示，即时生效）',
    },
    'mingpan.sihua.showShen': { label: '显示身宫', note: '四化盘宫位上的身宫标记「身」' },
    'mingpan.sihua.showSanFangLine': { label: '显示三方四正指示线' },
    'mingpan.starAllBlack': { label: '全黑色' },
    'mingpan.sihua.lineColor': {
      label: '宫格线颜色',
      texts: { keep: '当前', black: '黑色', blue: '蓝色' },
    },
    'mingpan.sihua.lineWidth': { label: '宫格线粗细', texts: { 1: '细', '1.5': '中', 2: '粗' } },
    'mingpan.sihua.zihuaLineColor': {
      label: '自化线颜色',
      texts: { colorful: '彩线', red: '单色红' },
      note: '自化线按四化着色，或统一使用红色',
    },
    'mingpan.sihua.shengNianMark': {
      label: '生年四化标识',
      texts: { hanzi: '汉字', letter: '字母' },
      note: '四化盘的生年四化与命宫四化：禄权科忌 或 ABCD（飞星盘在「飞星」分区里单独配，互不影响）',
    },
    'mingpan.sihua.zihuaMark': {
      label: '自化线标识',
      texts: { letter: '字母', hanzi: '汉字' },
      note: '四化盘自化线端点标注（字号小于生年四化）',
    },
    'mingpan.sihua.lineOverCenterText': {
      label: '自化线压在中宫文字之上',
      note: '默认关闭：自化线遇到中宫文字即断开（不遮挡文字）；打开后线条画在文字之上',
    },
    'mingpan.sihua.zihuaSpread': {
      label: '自化线不重叠',
      note: '默认关闭：同一宫发出的多条向心自化、以及互为对宫的两宫各射出一条时都会重叠；打开后按「轴」等距错开（间距随盘面缩放自适应；离心自化本来就分开，不受影响）',
    },
  },
  feixing: {
    'mingpan.feixing.showGod': { label: '显示神煞' },
    'mingpan.feixing.showSmallStar': { label: '显示小星' },
    'mingpan.feixing.showMingSihua': { label: '显示命宫四化' },
    'mingpan.feixing.showSanFangLine': { label: '显示三方四正指示线' },
    'mingpan.feixing.showShen': { label: '显示身宫' },
    'mingpan.feixing.shengNianMark': {
      label: '生年四化标识',
      texts: { hanzi: '汉字', letter: '字母' },
      note: '飞星盘的生年四化与命宫四化：禄权科忌 或 ABCD（与四化盘各自独立）',
    },
    'mingpan.feixing.zihuaMark': {
      label: '自化线标识',
      texts: { none: '不显示', letter: '字母', hanzi: '汉字' },
      note: '飞星盘自化线端点标注（默认不显示）',
    },
  },
  /** 四化派别: the stars that a stem transforms, in the order 禄 权 科 忌. */
  schools: {
    'mingpan.sihuaStar.jia': { label: '甲干', texts: { LPWY: '廉破武阳', LPQY: '廉破曲阳' } },
    'mingpan.sihuaStar.wu': { label: '戊干', texts: { TYYJ: '贪阴右机', TYYGJ: '贪阴阳机' } },
    'mingpan.sihuaStar.geng': { label: '庚干', texts: { YWYT: '阳武阴同', YWFT: '阳武府同' } },
    'mingpan.sihuaStar.xin': { label: '辛干', texts: { JYQC: '巨阳曲昌', JYWC: '巨阳武昌' } },
    'mingpan.sihuaStar.ren': { label: '壬干', texts: { LZZW: '梁紫左武', LZFW: '梁紫府武' } },
    'mingpan.sihuaStar.gui': { label: '癸干', texts: { PJYT: '破巨阴贪', PJYGT: '破巨阳贪' } },
  },
  stars: {
    'mingpan.tianMaType': {
      label: '天马星',
      texts: { year: '年马', month: '月马', all: '全部' },
      note: '选「全部」时年马、月马同时显示（修改即时生效）',
    },
  },
} satisfies Readonly<Record<string, Rows>>;

/** The settings of Zi Wei charts, tab by tab. */
export const ZIWEI_ROWS: Complete<typeof ROWS, ZiweiSettingKey> = ROWS;
