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
 * Every setting that pages and boards read. The settings page shows a row as the charts read it,
 * because both ask here. The rules of a chart or board stand with its engine.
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
  /** 研习: what the pointer rests on is explained. */
  'study.hover.enabled': off,
  'study.hover.tipShown.v2': off,
  'mingpan.study.showStudy': on,
  'mingpan.community.showCommunity': on,

  'mingpan.rightDock': choice(['timeline', 'none', 'notes', 'study', 'aichart', 'help']),
  /** Of the panels beside a board, in pixels. */
  'mingpan.dock.panelWidth': count(420),
  ...ZIWEI_LOOK,

  /** The conditions of the last 反推, as JSON. */
  'mingpan.fantui.cache': text,

  /** The open panels of the qimen and the six-line page. */
  'qimen.dock': choice(['none', 'notes', 'study', 'aichart', 'help']),
  'liuyao.dock': choice(['none', 'notes', 'study', 'aichart', 'guaci', 'help']),

  /** Who answers: the online service, or a provider of the user's own. */
  'ai.channel': { ...choice(['official', 'byok']), older: 'byok.channel' },
  'ai.materialMode': choice(['full', 'search']),
  'ai.compact.enabled': placed,
  'ai.compact.triggerTokens': count(8000),
  'ai.compact.keepRounds': count(6),
  /** The user's notes may go along with a question. */
  'ai.noteRef.consent': off,

  /** As what a person opens. */
  'mingpan.openArchive.default': choice(['ziwei', 'char8', 'both']),
  'library.defaultCategory': choice(['mingli', 'zhanbu']),
  'library.caseCategory': text,
  /** The rules by which the archive's pillars and branches were worked out; empty until all are. */
  'archive.birthRules': text,
} satisfies Record<string, Setting<unknown>>;

export type SettingKey = keyof typeof SETTINGS;
export type SettingValue<Key extends SettingKey> = ReturnType<(typeof SETTINGS)[Key]['read']>;

/** What 设置 → 紫微 offers. */
export type ZiweiSettingKey =
  | Exclude<keyof typeof CHART_SETTINGS, 'mingpan.charList' | 'mingpan.bazi.splitzi'>
  | keyof typeof ZIWEI_LOOK;

/** Where only some settings are at hand, the compiler takes no other key. */
export const readSetting = <
  Known extends { readonly [Key in SettingKey]?: string },
  Key extends SettingKey & keyof Known,
>(
  settings: Known,
  key: Key,
): SettingValue<Key> =>
  readValue(settings as Settings, key, SETTINGS[key] as Setting<SettingValue<Key>>);

/** What there is to choose from. */
export const valuesOfSetting = (key: SettingKey): readonly string[] => {
  const { values = [] }: Setting = SETTINGS[key];
  return values as readonly string[];
};

/** A switch as it is stored. */
export const storedFlag = (isOn: boolean): string => (isOn ? '1' : '0');
