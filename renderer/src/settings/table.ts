import { CHART_SETTINGS, choice, off, on, placed, readValue, type Setting } from '@vondrel/engine';
import { QIMEN_SETTINGS } from '@vondrel/qimen';
import { normalizeSkin } from './appearance/skin';
import { normalizeFontFamily } from './appearance/uiFont';
import { FONT_SCALE_LEVELS, normalizeFontScale } from './appearance/fontScale';
import { parsePaipanList } from './paipanList';
import type { Settings } from './types';

const text: Setting<string> = { read: (stored = '') => stored };

/** A whole number above 0; `usual` for anything else. */
const count = (usual: number): Setting<number> => ({
  read: (stored) => {
    const number = Math.floor(Number(stored));
    return number > 0 && Number.isFinite(number) ? number : usual;
  },
});

/** How the boards of 紫微 draw a chart. */
const ZIWEI_LOOK = {
  'mingpan.starAllBlack': off,

  'mingpan.sanhe.zihuaMark': choice(['none', 'letter', 'hanzi']),
  'mingpan.sanhe.showZhuanGong': off,
  'mingpan.sanhe.showLaiYin': off,
  'mingpan.sanhe.showxiaoxian': on,

  'mingpan.sihua.showShen': on,
  'mingpan.sihua.lineColor': choice(['keep', 'black', 'blue']),
  'mingpan.sihua.lineWidth': choice(['1', '1.5', '2']),
  'mingpan.sihua.zihuaLineColor': choice(['colorful', 'red']),
  'mingpan.sihua.shengNianMark': choice(['hanzi', 'letter']),
  'mingpan.sihua.zihuaMark': choice(['letter', 'hanzi']),
  'mingpan.sihua.lineOverCenterText': off,
  'mingpan.sihua.zihuaSpread': off,

  'mingpan.feixing.shengNianMark': choice(['hanzi', 'letter']),
  'mingpan.feixing.zihuaMark': choice(['none', 'letter', 'hanzi']),
};

/**
 * Every setting that pages and boards read. The settings page and the charts both read settings
 * through this table, so they agree on the value. The rules of a chart or board are declared in its
 * engine.
 */
const SETTINGS = {
  ...CHART_SETTINGS,
  ...QIMEN_SETTINGS,
  'app.skin': { read: normalizeSkin },
  'app.softMode': off,
  'app.fontFamily': { read: normalizeFontFamily },
  'app.fontScale': {
    read: normalizeFontScale,
    values: FONT_SCALE_LEVELS.map(({ value }) => value),
  },
  'app.complex': off,
  'app.sidebarCollapsed': on,
  'app.studyOpen': on,
  'app.communityOpen': off,
  'app.log.enabled': off,
  'app.export.hideQr': off,
  /** Which service a development build talks to. */
  'app.apiEnv': choice(['prod', 'beta', 'local']),
  'note.sync.consent': off,
  'book.readTheme': choice(['default', 'bean', 'dark']),
  'nav.paipanList': { read: parsePaipanList },
  /** 研习: explains the element on which the pointer rests. */
  'study.hover.enabled': off,
  'study.hover.tipShown.v2': off,
  'mingpan.study.showStudy': on,
  'mingpan.community.showCommunity': on,

  'mingpan.rightDock': choice(['timeline', 'none', 'notes', 'study', 'aichart', 'help']),
  /** Width of the panels beside a board, in pixels. */
  'mingpan.dock.panelWidth': count(420),
  ...ZIWEI_LOOK,

  /** The conditions of the last 反推, as JSON. */
  'mingpan.fantui.cache': text,

  /** The open panel beside a qimen board and a hexagram. */
  'qimen.dock': choice(['none', 'notes', 'study', 'aichart', 'help']),
  'liuyao.dock': choice(['none', 'notes', 'study', 'aichart', 'guaci', 'help']),

  /** Whether the online service answers, or a provider that the user has set up. */
  'ai.channel': { ...choice(['official', 'byok']), older: 'byok.channel' },
  'ai.materialMode': choice(['full', 'search']),
  'ai.compact.enabled': placed,
  'ai.compact.triggerTokens': count(8000),
  'ai.compact.keepRounds': count(6),
  /** Whether the user's notes may be sent with a question. */
  'ai.noteRef.consent': off,

  /** The charts that open for a person: 紫微, 八字 or both. */
  'mingpan.openArchive.default': choice(['ziwei', 'char8', 'both']),
  'library.defaultCategory': choice(['mingli', 'zhanbu']),
  'library.caseCategory': text,
  /**
   * The rules with which the pillars and branches in the archive were worked out. Empty while some
   * are outdated.
   */
  'archive.birthRules': text,
} satisfies Record<string, Setting<unknown>>;

export type SettingKey = keyof typeof SETTINGS;
export type SettingValue<Key extends SettingKey> = ReturnType<(typeof SETTINGS)[Key]['read']>;

/** The settings on the page 设置 → 紫微. */
export type ZiweiSettingKey =
  | Exclude<keyof typeof CHART_SETTINGS, 'mingpan.charList' | 'mingpan.bazi.splitzi'>
  | keyof typeof ZIWEI_LOOK;

/** If `settings` has only some of the keys, the compiler accepts no others. */
export const readSetting = <
  Known extends { readonly [Key in SettingKey]?: string },
  Key extends SettingKey & keyof Known,
>(
  settings: Known,
  key: Key,
): SettingValue<Key> =>
  readValue(settings as Settings, key, SETTINGS[key] as Setting<SettingValue<Key>>);

/** The values that a setting can have; empty if it has no fixed ones. */
export const valuesOfSetting = (key: SettingKey): readonly string[] => {
  const { values = [] }: Setting = SETTINGS[key];
  return values as readonly string[];
};

/** The text under which a switch is stored. */
export const storedFlag = (isOn: boolean): string => (isOn ? '1' : '0');
