/*
 * Declares the labels, choices and notes of the qimen settings as plain data, in groups that the
 * settings cards hand to `SettingRows`. The order of groups on the page is decided by those cards,
 * not by the order here. Settings with controls of their own are listed in `Others` and taken out
 * of the key type that QIMEN_ROWS is declared with. A setting that gains or loses its own control
 * thus has to move between `Others` and a group.
 */
import type { QimenSettingKey } from '@vondrel/qimen';
import { CENTER_GONG_TEXTS, GOD_STYLE_TEXTS, TIAN_QIN_TEXTS } from '../../../settings/qimenTexts';
import type { Complete, Rows } from '../SettingRows';

/**
 * `satisfies` checks the shape of each group but keeps the exact keys in the type. An annotation
 * with the same type would widen the group names to `string`, and `typeof ROWS` below would no
 * longer tell which settings are covered. The keys inside `texts` are setting values, not mere
 * names: the 旺衰 card compares the mode with 'wuxing' to decide whether to show `earth`, so such a
 * key cannot be renamed here alone. The same holds for the setting keys that cards read directly,
 * such as 'qimen.feipan.centerMenIn'.
 */
const ROWS = {
  ziShi: {
    'qimen.zishi': {
      label: '晚子时(23-24点)',
      texts: { currentDay: '视为当日', nextDay: '视为次日' },
    },
  },
  zhuanPan: {
    'qimen.zhuanpan.godStyle': { label: '八神用字', texts: GOD_STYLE_TEXTS },
    'qimen.zhuanpan.tianQin': { label: '天禽寄宫', texts: TIAN_QIN_TEXTS },
    'qimen.zhuanpan.centerGong': { label: '中宫寄宫', texts: CENTER_GONG_TEXTS },
  },
  feiPan: {
    'qimen.feipan.tianGanForward': { label: '天盘飞宫阴阳遁皆顺飞' },
    'qimen.feipan.shenForward': { label: '神飞宫阴阳遁皆顺飞' },
    'qimen.feipan.xingForward': { label: '星飞宫阴阳遁皆顺飞' },
    'qimen.feipan.menForward': { label: '门飞宫阴阳遁皆顺飞' },
    'qimen.feipan.centerMenIn': { label: '中门参与飞宫' },
  },
  changSheng: {
    'qimen.changSheng.mode': {
      label: '长生口径',
      texts: { gan: '十干·阳顺阴逆', wuxing: '五行·不分阴阳' },
    },
  },
  /** Used only if the stages are counted by element. */
  earth: {
    'qimen.changSheng.earthAs': {
      label: '土的长生起点',
      texts: { fire: '奇门·寄寅', water: '六爻·寄申' },
    },
  },
  shown: {
    'qimen.showGua': { label: '宫位卦名', note: '宫格底部正中的卦名（巽/离/坤…），默认开' },
    'qimen.showDiZhi': {
      label: '宫位地支',
      note: '宫格左下角的地支，四角宫两个（如艮宫「寅/丑」），默认开',
    },
    'qimen.showGongTip': { label: '逐宫断语', note: '在卦名后补显方位和五行（默认关）' },
    'qimen.palaceHintFullName': {
      label: '神 / 门 / 星用全名',
      note: '开 = 全名（值符 / 开门 / 天蓬），关 = 简称（符 / 开 / 蓬）。默认开',
    },
    'qimen.palaceColor': {
      label: '宫位配色（主题色）',
      note: '宫格底色/描边取当前皮肤主题色；关掉回中性白底。吉凶在点宫后的详情里看',
    },
    'qimen.wuxingColor': {
      label: '五行颜色',
      note: '门 / 星 / 天盘干 / 地盘干 / 盘头四柱按五行上色（与八字盘同一套色）；九神不论五行，恒用字色。关掉后一律用皮肤字色（深色皮肤自动用浅色字，不会看不见），默认开',
    },
    'qimen.showWangShuai': {
      label: '星门旺衰',
      note: '给九星 / 八门 / 天盘干标旺衰词（默认开）；状态词口径在「旺衰与口径设置」里改',
    },
    'qimen.showChangSheng': {
      label: '十二长生',
      note: '天盘干的长生与旺衰同格上下两行（上长生、下旺衰）；土的起点口径在「旺衰与口径设置」里改',
    },
    'qimen.showMenGongPo': {
      label: '门迫 / 门制标记',
      note: '在八门旁标硬凶象一个字：迫＝门克宫、制＝宫克门，与门旺衰上下两行；和/比和不标',
    },
  },
  ruMu: {
    'qimen.ruMuMode': {
      label: '入墓口径',
      texts: { both: '地支 + 五行', zhi: '只看地支', wuxing: '只看五行' },
      note: '天盘干「墓」按哪套表判：地支＝十二长生墓支（乙戌·丙戌·丁丑），五行＝五行墓库（乙未·丙丁戌）。默认「地支 + 五行」都看（并集）；改完点「应用设置」重排本盘',
    },
  },
  layers: {
    'qimen.board.anGan': { label: '显示暗干', note: '暗干层开关（默认开）' },
    'qimen.showAnZhi': { label: '显示暗支', note: '在盘面显示「暗支（使用暗干）」，默认关' },
    'qimen.gongHover': {
      label: '宫位悬停浮窗',
      note: '鼠标移到宫位上时显示该宫克应与卦数（先天/后天/河图），默认开',
    },
  },
  patterns: {
    'qimen.showPatterns': {
      label: '格局标记',
      note: '把击刑、入墓、门制等格局与十干克应算进盘（默认开）；在宫辞/详情里看，盘面不画格局标记',
    },
    'qimen.board.showJiLine': {
      label: '寄宫连线',
      note: '中宫与寄入宫（坤2/艮8）之间画一条极淡虚线（默认关，可开）',
    },
  },
} satisfies Readonly<Record<string, Rows>>;

/**
 * These settings have controls of their own. The two of 置闰 come from before 1.0.0 and have no
 * effect.
 */
type Others =
  | 'qimen.defaultMode'
  | 'qimen.defaultDish'
  | 'qimen.juMethod'
  | 'qimen.runDays'
  | 'qimen.runAnchor'
  | 'qimen.anGanMethod'
  | 'qimen.maStars'
  | 'qimen.kongWang'
  | 'qimen.wangShuai'
  | 'qimen.palace.tab';

/** The settings of qimen boards, group by group. */
export const QIMEN_ROWS: Complete<typeof ROWS, Exclude<QimenSettingKey, Others>> = ROWS;
