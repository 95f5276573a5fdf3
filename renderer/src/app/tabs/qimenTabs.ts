import type { QimenCaseRow } from '@vondrel/bridge';
import {
  formatAskTime,
  juLabelForSource,
  materializeQimenConfig,
  newQimenTabId,
  parseAskTime,
  type QimenPlateConfig,
  qimenTabName,
  restoreQimenConfig,
  sameQimenConfig,
} from '@vondrel/qimen';
import { isSameBoard } from '../../charts/qimen/sameBoard';
import type { AppStore } from '../state';
import type { QimenTab } from '../types';
import { acceptedAskTime, askTimeOrNow, defined } from './incoming';
import { textOf } from './text';
import { type CloseMode, replaceTab, tabStrip, takeBack } from './tabList';

type QimenRequest = Pick<QimenTab, 'askTime'> &
  Partial<Pick<QimenTab, 'question' | 'category' | 'gender' | 'config' | 'name' | 'savedUid'>>;
type QimenPatch = Partial<
  Pick<QimenTab, 'askTime' | 'question' | 'category' | 'gender' | 'savedUid' | 'name'>
>;

export interface QimenTabActions {
  setActiveQimenTabId: (id: string) => void;
  addQimenTab: (request: QimenRequest) => string;
  /** A `savedUid` in the patch means that the present board was saved under it. */
  updateQimenTab: (id: string, patch: QimenPatch) => void;
  /** Casts the board again with the current settings. */
  refreshQimenConfig: (id: string) => void;
  /** Takes a tab back from a floating window. */
  insertQimenTab: (tab: QimenTab, index: number) => string;
  closeQimenTab: (id: string) => void;
  closeQimenTabs: (anchorId: string, mode: CloseMode) => void;
  moveQimenTab: (fromIndex: number, toIndex: number) => void;
}

export function qimenTabActions(store: AppStore): QimenTabActions {
  const strip = tabStrip<QimenTab>(
    () => ({ tabs: store.get().qimenTabs, activeId: store.get().activeQimenTabId }),
    ({ tabs, activeId }) => store.set({ qimenTabs: tabs, activeQimenTabId: activeId }),
  );
  const tabOf = (id: string) => store.get().qimenTabs.find((tab) => tab.id === id);
  const change = (tab: QimenTab) =>
    store.set({ qimenTabs: replaceTab(store.get().qimenTabs, tab) });
  const currentConfig = () => materializeQimenConfig(store.get().settings);

  return {
    setActiveQimenTabId: strip.activate,
    closeQimenTab: strip.close,
    closeQimenTabs: strip.closeRun,
    moveQimenTab: strip.move,

    addQimenTab(request) {
      const askTime = askTimeOrNow(request.askTime, (now) =>
        console.warn(
          '[qimen] addQimenTab 收到非法起局时刻 %o，已回落为当前时刻 %s',
          request.askTime,
          now,
        ),
      );
      const config = request.config ?? currentConfig();
      const question = request.question ?? '';
      const tab: QimenTab = {
        id: newQimenTabId(),
        name: request.name?.trim() ? request.name : qimenNameOf(askTime, question, config),
        askTime,
        baseAskTime: askTime,
        question,
        category: request.category ?? '',
        plateKind: 'zhuanpan',
        config,
        ...(request.gender && { gender: request.gender }),
        ...(request.savedUid && {
          savedUid: request.savedUid,
          savedAskTime: askTime,
          savedConfig: config,
        }),
      };
      store.set({ qimenTabs: [...store.get().qimenTabs, tab], activeQimenTabId: tab.id });
      return tab.id;
    },

    updateQimenTab(id, patch) {
      const tab = tabOf(id);
      if (!tab) return;
      const askTime = acceptedAskTime(patch.askTime, '[qimen] updateQimenTab 忽略非法起局时刻 %o');
      const { question, category, gender, savedUid } = patch;
      const saved = savedUid && { savedAskTime: tab.askTime, savedConfig: tab.config };
      const next = {
        ...tab,
        ...defined({ question, category, gender, savedUid, askTime }),
        ...saved,
      };
      const renamed = question !== undefined || askTime !== undefined;
      const named = renamed ? qimenNameOf(next.askTime, next.question, next.config) : tab.name;
      change({ ...next, name: patch.name ?? named });
    },

    refreshQimenConfig(id) {
      const tab = tabOf(id);
      if (!tab) return;
      const { noteConfigs, ...kept } = tab;
      const { askTime, question, baseAskTime, savedAskTime = baseAskTime } = tab;
      const config = currentConfig();
      const isSame = isSameBoard(askTime, tab.config, config);
      const name = isSame ? tab.name : qimenNameOf(askTime, question, config);
      const next = { ...kept, config, name };
      // The user may be at another hour, and come back to that of the saved board later.
      const hasSavedRules = (one: QimenTab) => shownCaseUid({ ...one, askTime: savedAskTime });
      // A note beside a board that isn't saved has no other place, so it goes along.
      const hour = minuteOf(savedAskTime);
      const { [hour]: former = tab.noteConfig, ...others } = noteConfigs ?? {};
      const left = hasSavedRules(tab) ? config : former;
      change({
        ...next,
        noteConfigs: { ...others, ...(left && !hasSavedRules(next) && { [hour]: left }) },
      });
    },

    insertQimenTab(incoming, index) {
      const tab = cleanQimenTab(incoming);
      if (!parseAskTime(tab.askTime)) {
        console.warn(
          '[qimen] insertQimenTab 收到非法起局时刻 %o，已回落为当前时刻',
          incoming.askTime,
        );
        tab.askTime = formatAskTime(new Date());
        tab.name = qimenNameOf(tab.askTime, tab.question, tab.config);
      }
      const known = tabOf(tab.id);
      const whole = { baseAskTime: known?.baseAskTime ?? tab.askTime, ...tab };
      store.set({
        qimenTabs: takeBack(store.get().qimenTabs, whole, index),
        activeQimenTabId: tab.id,
      });
      return tab.id;
    },
  };
}

/**
 * The saved case whose board the tab shows. Undefined after 上一局 or 下一局 to another hour, or if
 * other rules have changed the board.
 */
export function shownCaseUid(tab: QimenTab): string | undefined {
  // Tabs stored by builds before 1.0.0 have no `savedAskTime` until the case is read again.
  const { baseAskTime, savedAskTime: askTime = baseAskTime, savedConfig: config } = tab;
  return isBoardOf(tab, { askTime, config }) ? tab.savedUid : undefined;
}

/** What is known of a stored board. Without rules, it counts as cast by those of the tab. */
interface StoredBoard {
  askTime: string;
  config: QimenPlateConfig | null | undefined;
}

const isBoardOf = ({ askTime, config }: QimenTab, stored: StoredBoard): boolean =>
  isSameHour(askTime, stored.askTime) && isSameBoard(askTime, config, stored.config ?? config);

/** Whether the tab shows the board of the case. A case without a time counts as unchanged. */
export const showsCase = (tab: QimenTab, row: Pick<QimenCaseRow, 'askTime' | 'chartJson'>) =>
  !row.askTime || isBoardOf(tab, { askTime: row.askTime, config: rulesOf(tab, row) });

const rulesOf = ({ config }: QimenTab, { chartJson }: Pick<QimenCaseRow, 'chartJson'>) =>
  restoreQimenConfig(chartJson, config);

/** Compares to the minute, because a stored time may have seconds. */
export const isSameHour = (a: string, b: string): boolean => minuteOf(a) === minuteOf(b);

function minuteOf(askTime: string): string {
  const moment = parseAskTime(askTime);
  return moment ? formatAskTime(moment) : askTime;
}

/**
 * The rules to which a half-written note at this hour belongs. Undefined beside the saved board, and
 * where there was none.
 */
export function noteConfigOf(tab: QimenTab): QimenPlateConfig | undefined {
  const { askTime, baseAskTime, savedAskTime = baseAskTime, noteConfig, noteConfigs } = tab;
  const isBack = noteConfigs && isSameHour(askTime, savedAskTime);
  return noteConfigs?.[minuteOf(askTime)] ?? (isBack ? undefined : noteConfig);
}

/** Updates the tab to its stored case, whichever window saved it. */
export function qimenTabOfCase(tab: QimenTab, row: QimenCaseRow): QimenTab {
  const { askTime, config } = tab;
  const question = row.question ?? '';
  const savedAskTime = parseAskTime(row.askTime) ? row.askTime : undefined;
  const rules = rulesOf(tab, row) ?? undefined;
  // A new object would redraw the board.
  const savedConfig = sameQimenConfig(tab.savedConfig, rules) ? tab.savedConfig : rules;
  // A name other than the board's default is the title of the case. It is replaced once the case
  // has been saved with another board.
  const isNamedByBoard =
    (savedAskTime && !isBoardOf(tab, { askTime: savedAskTime, config: savedConfig })) ||
    tab.name === qimenNameOf(askTime, tab.question, config);
  const name = isNamedByBoard ? qimenNameOf(askTime, question, config) : row.title?.trim();
  return {
    ...tab,
    question,
    category: row.category ?? '',
    name: name || tab.name,
    ...(savedAskTime && { savedAskTime }),
    ...(savedConfig && { savedConfig }),
  };
}

/** Has to cast the board, because the name contains its bureau (局). */
function qimenNameOf(askTime: string, question: string, config: QimenPlateConfig): string {
  return qimenTabName({ question, askTime, juLabel: juLabelForSource({ askTime, config }) });
}

/** Drops unknown fields of a tab that comes from another window or a stored session. */
function cleanQimenTab(
  tab: QimenTab,
): Omit<QimenTab, 'baseAskTime'> & Partial<Pick<QimenTab, 'baseAskTime'>> {
  const { id, name, askTime, baseAskTime, config, gender, savedUid, lostUid } = tab;
  const { savedAskTime, savedConfig, noteConfig, noteConfigs } = tab;
  return {
    id,
    name,
    askTime,
    question: textOf(tab.question),
    category: textOf(tab.category),
    plateKind: 'zhuanpan',
    config,
    ...(parseAskTime(baseAskTime) && { baseAskTime: baseAskTime.trim() }),
    ...((gender === 'male' || gender === 'female') && { gender }),
    ...(textOf(savedUid) && { savedUid }),
    ...(parseAskTime(savedAskTime) && { savedAskTime }),
    ...(savedConfig && { savedConfig }),
    ...(noteConfig && { noteConfig }),
    ...(noteConfigs && { noteConfigs }),
    ...(textOf(lostUid) && { lostUid }),
  };
}
