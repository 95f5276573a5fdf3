import { normalizeSkin } from './appearance/skin';
import { normalizeFontFamily } from './appearance/uiFont';
import { normalizeFontScale } from './appearance/fontScale';
import { parsePaipanList } from './paipanList';
import type { Settings } from './types';

/** How what is stored under one key is understood; a key that was never set is absent. */
interface Setting<Value> {
  read: (stored: string | undefined) => Value;
  /** An older key that counts while this one is absent. */
  older?: string;
}

/** On unless it was switched off. */
const on: Setting<boolean> = { read: (stored) => stored !== '0' };
/** Off unless it was switched on. */
const off: Setting<boolean> = { read: (stored) => stored === '1' };
/** What the engine places on a chart: on, and once set only by "1". */
const placed: Setting<boolean> = { read: (stored = '1') => stored === '1' };
/** Spirit stars: the older switch for all styles was stored as "true". */
const spirits: Setting<boolean> = {
  read: (stored = 'true') => stored === 'true' || stored === '1',
  older: 'mingpan.showShenSha',
};

/** One of the named values; the first one when the stored text is none of them. */
function choice<const Value extends string>(
  ...values: readonly [Value, ...Value[]]
): Setting<Value> {
  return { read: (stored) => values.find((value) => value === stored) ?? values[0] };
}

/** The usual stars of a stem's transformations; any other text stands for the alternative. */
function school<const Value extends string>(usual: Value, alternative: Value): Setting<Value> {
  return { read: (stored = usual) => (stored === usual ? usual : alternative) };
}

const text: Setting<string> = { read: (stored = '') => stored };

/** A whole number above 0; `usual` for anything else. */
const count = (usual: number): Setting<number> => ({
  read: (stored) => {
    const number = Math.floor(Number(stored));
    return number > 0 && Number.isFinite(number) ? number : usual;
  },
});

/**
 * Every setting that pages and boards read. The settings page shows a row as the charts read it,
 * because both ask here. The qimen settings stand with their engine.
 */
const SETTINGS = {
  'app.skin': { read: normalizeSkin },
  'app.softMode': off,
  'app.fontFamily': { read: normalizeFontFamily },
  'app.fontScale': { read: normalizeFontScale },
  'app.complex': off,
  'app.sidebarCollapsed': on,
  'app.studyOpen': on,
  'app.communityOpen': off,
  'app.log.enabled': off,
  'app.export.hideQr': off,
  /** Which service a development build talks to. */
  'app.apiEnv': choice('prod', 'beta', 'local'),
  'note.sync.consent': off,
  'book.readTheme': choice('default', 'bean', 'dark'),
  'nav.paipanList': { read: parsePaipanList },
  /** 研习: what the pointer rests on is explained. */
  'study.hover.enabled': off,
  'study.hover.tipShown.v2': off,
  'mingpan.study.showStudy': on,
  'mingpan.community.showCommunity': on,

  /** The systems of a person's charts that an older version offered. */
  'mingpan.charList': {
    read: (stored) => (stored || 'ziwei,eightChar').split(',').filter(Boolean),
  },
  'mingpan.rightDock': choice('timeline', 'none', 'notes', 'study', 'aichart', 'help'),
  /** Of the panels beside a board, in pixels. */
  'mingpan.dock.panelWidth': count(420),
  'mingpan.type': choice('sihua', 'sanhe', 'feixing'),
  'mingpan.zishi': choice('nextDay', 'currentDay'),
  'mingpan.leapMonth': choice('middleMonth', 'currentMonth', 'nextMonth'),
  'mingpan.tianMaType': choice('year', 'month', 'all'),
  'mingpan.bazi.splitzi': choice('false', 'true'),
  'mingpan.showFeiGong': on,
  'mingpan.showFeiGongLie': on,
  'mingpan.sanFangShowSpecial': on,
  'mingpan.starAllBlack': off,

  'mingpan.sanhe.showzihua': on,
  'mingpan.sanhe.zihuaMark': choice('none', 'letter', 'hanzi'),
  'mingpan.sanhe.showZhuanGong': off,
  'mingpan.sanhe.showliuyao': placed,
  'mingpan.sanhe.showzayao': placed,
  'mingpan.sanhe.showLaiYin': off,
  'mingpan.sanhe.showxiaoxian': on,

  'mingpan.sihua.showGod': spirits,
  'mingpan.sihua.showMingSihua': on,
  'mingpan.sihua.showShen': on,
  'mingpan.sihua.showSanFangLine': on,
  'mingpan.sihua.lineColor': choice('keep', 'black', 'blue'),
  'mingpan.sihua.lineWidth': choice('1', '1.5', '2'),
  'mingpan.sihua.zihuaLineColor': choice('colorful', 'red'),
  'mingpan.sihua.shengNianMark': choice('hanzi', 'letter'),
  'mingpan.sihua.zihuaMark': choice('letter', 'hanzi'),
  'mingpan.sihua.lineOverCenterText': off,
  'mingpan.sihua.zihuaSpread': off,

  'mingpan.feixing.showGod': spirits,
  'mingpan.feixing.showSmallStar': placed,
  'mingpan.feixing.showMingSihua': on,
  'mingpan.feixing.showSanFangLine': on,
  'mingpan.feixing.showShen': on,
  'mingpan.feixing.shengNianMark': choice('hanzi', 'letter'),
  'mingpan.feixing.zihuaMark': choice('none', 'letter', 'hanzi'),

  'mingpan.sihuaStar.jia': school('LPWY', 'LPQY'),
  'mingpan.sihuaStar.wu': school('TYYJ', 'TYYGJ'),
  'mingpan.sihuaStar.geng': school('YWYT', 'YWFT'),
  'mingpan.sihuaStar.xin': school('JYQC', 'JYWC'),
  'mingpan.sihuaStar.ren': school('LZZW', 'LZFW'),
  'mingpan.sihuaStar.gui': school('PJYT', 'PJYGT'),

  /** The conditions of the last 反推, as JSON. */
  'mingpan.fantui.cache': text,

  /** The open panels of the qimen and the six-line page. */
  'qimen.dock': choice('none', 'notes', 'study', 'aichart', 'help'),
  'liuyao.dock': choice('none', 'notes', 'study', 'aichart', 'guaci', 'help'),

  /** Who answers: the online service, or a provider of the user's own. */
  'ai.channel': { ...choice('official', 'byok'), older: 'byok.channel' },
  'ai.materialMode': choice('full', 'search'),
  'ai.compact.enabled': placed,
  'ai.compact.triggerTokens': count(8000),
  'ai.compact.keepRounds': count(6),
  /** The user's notes may go along with a question. */
  'ai.noteRef.consent': off,

  'library.defaultCategory': choice('mingli', 'zhanbu'),
  'library.caseCategory': text,
  /** The rules by which the archive's pillars and branches were worked out; empty until all are. */
  'archive.birthRules': text,
} satisfies Record<string, Setting<unknown>>;

export type SettingKey = keyof typeof SETTINGS;
export type SettingValue<Key extends SettingKey> = ReturnType<(typeof SETTINGS)[Key]['read']>;

export function readSetting<Key extends SettingKey>(
  settings: Settings,
  key: Key,
): SettingValue<Key> {
  const { read, older }: Setting<unknown> = SETTINGS[key];
  return read(settings[key] ?? (older && settings[older])) as SettingValue<Key>;
}

/** A switch as it is stored. */
export const storedFlag = (isOn: boolean): string => (isOn ? '1' : '0');
