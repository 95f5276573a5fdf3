/** The text values of a `UserConfig`. */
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

/** Chart options as the settings hold them; a text outside `UserConfigConst` falls to its default. */
export interface UserConfig {
  charListSet: string[];
  defaultCharSet: string;
  eightCharSet: { zishiSet: string; leapMonthSet: string };
  ziweiCharSet: {
    commonSet: {
      defaultCharSet: string;
      sanFangShowSpecial: boolean;
      showFeiGong: boolean;
      showFeiGongLie: boolean;
      leapMonthSet: string;
      zishiSet: string;
    };
    feixingSet: {
      showGod: boolean;
      showMingSihua: boolean;
      showSanFangLine: boolean;
      showShen: boolean;
      showSmallStar: boolean;
    };
    sanheSet: { showLiuYao: boolean; showZihuaFlg: boolean; showSmallStar: boolean };
    sihuaSet: { showGod: boolean; showMingSihua: boolean; showSanFangLine: boolean };
    /** 四化 variants; any text but the default one selects the stem's alternative. */
    sihuaStarSet: {
      geng: string;
      gui: string;
      jia: string;
      ren: string;
      wu: string;
      xin: string;
    };
    starCharSet: { tianMaSet: string };
  };
}

export function createDefaultUserConfig(): UserConfig {
  const values = UserConfigConst;
  return {
    charListSet: [values.CHAR_ZIWEI_VALUE],
    defaultCharSet: values.CHAR_ZIWEI_VALUE,
    eightCharSet: {
      zishiSet: values.ZISHI_VALUE_CURDAY,
      leapMonthSet: values.LEAP_MONTH_VALUE_MIDDLEMONTH,
    },
    ziweiCharSet: {
      commonSet: {
        defaultCharSet: values.ZIWEI_CHAR_VALUE_SANHE,
        sanFangShowSpecial: true,
        showFeiGong: true,
        showFeiGongLie: true,
        leapMonthSet: values.LEAP_MONTH_VALUE_MIDDLEMONTH,
        zishiSet: values.ZISHI_VALUE_NEXTDAY,
      },
      feixingSet: {
        showGod: true,
        showMingSihua: true,
        showSanFangLine: true,
        showShen: true,
        showSmallStar: true,
      },
      sanheSet: { showLiuYao: true, showZihuaFlg: true, showSmallStar: true },
      sihuaSet: { showGod: true, showMingSihua: true, showSanFangLine: true },
      sihuaStarSet: {
        geng: values.SIHUA_STAR_VALUE_GENG_YWYT,
        gui: values.SIHUA_STAR_VALUE_GUI_PJYT,
        jia: values.SIHUA_STAR_VALUE_JIA_LPWY,
        ren: values.SIHUA_STAR_VALUE_REN_LZZW,
        wu: values.SIHUA_STAR_VALUE_WU_TYYJ,
        xin: values.SIHUA_STAR_VALUE_XIN_JYQC,
      },
      starCharSet: { tianMaSet: values.STAR_TIAN_MA_VALUE_YEAR },
    },
  };
}
