import { byKey, choice, on, placed, type Setting, type ValuesOf, valuesOf } from './setting';

/**
 * The text values of a `UserConfig`. For the second 四化 row of 壬 and 癸, settings have other texts
 * than the constants below (LZFW, PJYGT). Any text but that of the first row means the second row.
 */
export const UserConfigConst = {
  CHAR_ZIWEI_VALUE: 'ziwei',
  CHAR_EIGHT_VALUE: 'eightChar',
  ZISHI_VALUE_CURDAY: 'currentDay',
  ZISHI_VALUE_NEXTDAY: 'nextDay',
  LEAP_MONTH_VALUE_CURMONTH: 'currentMonth',
  LEAP_MONTH_VALUE_NEXTMONTH: 'nextMonth',
  LEAP_MONTH_VALUE_MIDDLEMONTH: 'middleMonth',
  ZIWEI_CHAR_VALUE_SANHE: 'sanhe',
  ZIWEI_CHAR_VALUE_SIHUA: 'sihua',
  ZIWEI_CHAR_VALUE_FEIXING: 'feixing',
  STAR_TIAN_MA_VALUE_MONTH: 'month',
  STAR_TIAN_MA_VALUE_YEAR: 'year',
  STAR_TIAN_MA_VALUE_ALL: 'all',
  SIHUA_STAR_VALUE_JIA_LPWY: 'LPWY',
  SIHUA_STAR_VALUE_JIA_LPQY: 'LPQY',
  SIHUA_STAR_VALUE_WU_TYYJ: 'TYYJ',
  SIHUA_STAR_VALUE_WU_TYYGJ: 'TYYGJ',
  SIHUA_STAR_VALUE_GENG_YWYT: 'YWYT',
  SIHUA_STAR_VALUE_GENG_YWFT: 'YWFT',
  SIHUA_STAR_VALUE_XIN_JYQC: 'JYQC',
  SIHUA_STAR_VALUE_XIN_JYWC: 'JYWC',
  SIHUA_STAR_VALUE_GUI_PJYT: 'PJYT',
  SIHUA_STAR_VALUE_GUI_PJYJ: 'PJYJ',
  SIHUA_STAR_VALUE_REN_LZZW: 'LZZW',
  SIHUA_STAR_VALUE_REN_LZZJ: 'LZZJ',
} as const;

/**
 * What a setting changes: `births` changes charts and what the archive stores about births, such as
 * their pillars; `charts` changes only charts, `view` only what is shown of them.
 */
type Changes = 'births' | 'charts' | 'view';

const setting =
  (changes: Changes) =>
  <const Key extends string, Kind extends Setting>(key: Key, kind: Kind) => ({
    key,
    changes,
    ...kind,
  });
const births = setting('births');
const charts = setting('charts');
const view = setting('view');

/** 神煞. Before 1.0.0 there was one switch for all styles, stored as "true". */
const spirits: Setting<boolean> = {
  read: (stored = 'true') => stored === 'true' || stored === '1',
  older: 'mingpan.showShenSha',
};
/** Two schools of a stem's transformations; any other text stands for the second. */
const school = <const Value extends string>(usual: Value, other: Value) => ({
  values: [usual, other] as const,
  read: (stored: string = usual) => (stored === usual ? usual : other),
});

/**
 * Every setting that a `UserConfig` is made from: its key, its possible values and, in
 * `ziweiCharSet`, its place there. The settings page, the boards and the archive use this table
 * too.
 */
const CHART_OPTIONS = {
  ziweiCharSet: {
    commonSet: {
      defaultCharSet: view('mingpan.type', choice(['sanhe', 'sihua', 'feixing'], 'sihua')),
      zishiSet: births('mingpan.zishi', choice(['currentDay', 'nextDay'], 'nextDay')),
      leapMonthSet: births(
        'mingpan.leapMonth',
        choice(['currentMonth', 'nextMonth', 'middleMonth'], 'middleMonth'),
      ),
      showFeiGong: view('mingpan.showFeiGong', on),
      showFeiGongLie: view('mingpan.showFeiGongLie', on),
      sanFangShowSpecial: view('mingpan.sanFangShowSpecial', on),
    },
    sihuaSet: {
      showGod: view('mingpan.sihua.showGod', spirits),
      showMingSihua: view('mingpan.sihua.showMingSihua', on),
      showSanFangLine: view('mingpan.sihua.showSanFangLine', on),
    },
    sanheSet: {
      showZihuaFlg: view('mingpan.sanhe.showzihua', on),
      showLiuYao: view('mingpan.sanhe.showliuyao', placed),
      showSmallStar: view('mingpan.sanhe.showzayao', placed),
    },
    feixingSet: {
      showGod: view('mingpan.feixing.showGod', spirits),
      showSmallStar: view('mingpan.feixing.showSmallStar', placed),
      showMingSihua: view('mingpan.feixing.showMingSihua', on),
      showSanFangLine: view('mingpan.feixing.showSanFangLine', on),
      showShen: view('mingpan.feixing.showShen', on),
    },
    sihuaStarSet: {
      jia: charts('mingpan.sihuaStar.jia', school('LPWY', 'LPQY')),
      wu: charts('mingpan.sihuaStar.wu', school('TYYJ', 'TYYGJ')),
      geng: charts('mingpan.sihuaStar.geng', school('YWYT', 'YWFT')),
      xin: charts('mingpan.sihuaStar.xin', school('JYQC', 'JYWC')),
      ren: charts('mingpan.sihuaStar.ren', school('LZZW', 'LZFW')),
      gui: charts('mingpan.sihuaStar.gui', school('PJYT', 'PJYGT')),
    },
    starCharSet: {
      tianMaSet: charts('mingpan.tianMaType', choice(['year', 'month', 'all'])),
    },
  },
  /** 早晚子时 of 八字. */
  splitZi: births('mingpan.bazi.splitzi', choice(['false', 'true'])),
  /** The systems of a person's charts, as a setting from before 1.0.0 has them. */
  charList: view('mingpan.charList', {
    read: (stored) => (stored || 'ziwei,eightChar').split(',').filter(Boolean),
  }),
};

/** The same settings by their keys. */
export const CHART_SETTINGS = byKey(CHART_OPTIONS);

/** Chart options. An unknown text counts as the default. */
export interface UserConfig {
  charListSet: string[];
  defaultCharSet: string;
  eightCharSet: { zishiSet: string; leapMonthSet: string };
  ziweiCharSet: ValuesOf<(typeof CHART_OPTIONS)['ziweiCharSet']>;
}

export function buildUserConfig(settings: {
  readonly [Key in keyof typeof CHART_SETTINGS]?: string;
}): UserConfig {
  const { ziweiCharSet, splitZi, charList } = valuesOf(CHART_OPTIONS, settings);
  return {
    charListSet: charList,
    defaultCharSet: UserConfigConst.CHAR_ZIWEI_VALUE,
    eightCharSet: {
      zishiSet: splitZi === 'true' ? 'nextDay' : 'currentDay',
      leapMonthSet: ziweiCharSet.commonSet.leapMonthSet,
    },
    ziweiCharSet,
  };
}

export function createDefaultUserConfig(): UserConfig {
  const config = buildUserConfig({ 'mingpan.type': UserConfigConst.ZIWEI_CHAR_VALUE_SANHE });
  return { ...config, charListSet: [UserConfigConst.CHAR_ZIWEI_VALUE] };
}
