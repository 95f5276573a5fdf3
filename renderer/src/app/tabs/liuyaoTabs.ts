/*
 * Keeps the 六爻 tabs in the app store: opens, patches, closes, moves and takes them back. The store
 * alone holds the list and the active id, and each change writes a new list instead of editing the
 * old one. Times and fields from outside pass the checks of `incoming` or the cleaning functions
 * below before they become a tab. Typed 验卦 goes to the tabs with the same `savedUid` and to the
 * shared draft, and `followFeedback` brings in what other windows type.
 */
import { askTimeStamp, clipQuestion, formatAskTime, parseAskTime } from '@vondrel/qimen';
import type { AppStore } from '../state';
import type { LiuYaoTab } from '../types';
import { acceptedAskTime, askTimeOrNow, defined } from './incoming';
import { keepFeedbackDraft, onFeedbackTyped } from './feedbackDraft';
import { textOf } from './text';
import { type CloseMode, replaceTab, tabStrip, takeBack } from './tabList';

type LiuYaoRequest = Pick<LiuYaoTab, 'askTime' | 'chart'> &
  Partial<Pick<LiuYaoTab, 'question' | 'category'>>;
/**
 * `id` is left out because `replaceTab` has to find the old tab by it.
 */
type LiuYaoPatch = Partial<Omit<LiuYaoTab, 'id'>>;

export interface LiuYaoTabActions {
  setActiveLiuYaoTabId: (id: string) => void;
  addLiuYaoTab: (request: LiuYaoRequest) => string;
  updateLiuYaoTab: (id: string, patch: LiuYaoPatch) => void;
  /** Shows 验卦 of a case as it is typed, in all tabs and windows that have the case open. */
  typeFeedback: (uid: string, text: string) => void;
  /** Takes a tab back from a floating window. */
  insertLiuYaoTab: (tab: LiuYaoTab, index: number) => string;
  closeLiuYaoTab: (id: string) => void;
  closeLiuYaoTabs: (anchorId: string, mode: CloseMode) => void;
  moveLiuYaoTab: (fromIndex: number, toIndex: number) => void;
}

export function liuyaoTabActions(store: AppStore): LiuYaoTabActions {
  // The strip gets callbacks rather than a list, so it can read the present tabs on each call.
  const strip = tabStrip<LiuYaoTab>(
    () => ({ tabs: store.get().liuyaoTabs, activeId: store.get().activeLiuYaoTabId }),
    ({ tabs, activeId }) => store.set({ liuyaoTabs: tabs, activeLiuYaoTabId: activeId }),
  );

  return {
    setActiveLiuYaoTabId: strip.activate,
    closeLiuYaoTab: strip.close,
    closeLiuYaoTabs: strip.closeRun,
    moveLiuYaoTab: strip.move,

    addLiuYaoTab(request) {
      const askTime = askTimeOrNow(request.askTime, (now) =>
        console.warn(
          '[liuyao] addLiuYaoTab 收到非法起卦时刻 %o，已回落为当前时刻 %s',
          request.askTime,
          now,
        ),
      );
      const question = textOf(request.question);
      const tab: LiuYaoTab = {
        id: newLiuYaoTabId(),
        name: nameOf({ question, askTime, chart: request.chart }),
        question,
        category: textOf(request.category),
        askTime,
        chart: request.chart,
      };
      store.set({ liuyaoTabs: [...store.get().liuyaoTabs, tab], activeLiuYaoTabId: tab.id });
      return tab.id;
    },

    updateLiuYaoTab(id, patch) {
      const tab = store.get().liuyaoTabs.find((open) => open.id === id);
      if (!tab) return;
      const askTime = acceptedAskTime(
        patch.askTime,
        '[liuyao] updateLiuYaoTab 忽略非法起卦时刻 %o',
      );
      const { question, category, savedUid, feedback, storedFeedback, chart } = patch;
      // A rejected time is undefined here, so `defined` drops it and the tab keeps its old one.
      // Without `defined`, undefined fields of the patch would overwrite the tab's values.
      const next = {
        ...tab,
        ...defined({ question, category, savedUid, feedback, storedFeedback, chart, askTime }),
      };
      const renamed = question !== undefined || chart !== undefined;
      // A name in the patch wins over one built from the new question or hexagram.
      const name = patch.name ?? (renamed ? nameOf(next) : tab.name);
      store.set({ liuyaoTabs: replaceTab(store.get().liuyaoTabs, { ...next, name }) });
    },

    typeFeedback(uid, text) {
      showFeedback(store, uid, text);
      // Text typed back to what is stored is no longer a change, so its draft is removed. With '应'
      // stored, typing '应验' keeps a draft, and deleting '验' again removes it. A tab without
      // `storedFeedback` counts as storing an empty text. If no tab has the case open, the draft
      // is kept.
      const isStored = store
        .get()
        .liuyaoTabs.some((tab) => tab.savedUid === uid && (tab.storedFeedback ?? '') === text);
      keepFeedbackDraft(uid, isStored ? null : text);
    },

    insertLiuYaoTab(incoming, index) {
      // The cleaned tab is a new object, so the corrections below leave `incoming` unchanged.
      const tab = cleanLiuYaoTab(incoming);
      if (!parseAskTime(tab.askTime)) {
        console.warn(
          '[liuyao] insertLiuYaoTab 收到非法起卦时刻 %o，已回落为当前时刻',
          incoming.askTime,
        );
        tab.askTime = formatAskTime(new Date());
        // The old name may contain the invalid time, as names without a question do.
        tab.name = nameOf(tab);
      }
      store.set({
        liuyaoTabs: takeBack(store.get().liuyaoTabs, tab, index),
        activeLiuYaoTabId: tab.id,
      });
      return tab.id;
    },
  };
}

/** Without `text`, shows what is stored. */
function showFeedback(store: AppStore, uid: string, text?: string): void {
  const tabs = store.get().liuyaoTabs;
  if (tabs.every((tab) => tab.savedUid !== uid)) return;
  // An empty `text` is shown as empty, because `??` falls back to the stored text only when `text`
  // is undefined.
  store.set({
    liuyaoTabs: tabs.map((tab) =>
      tab.savedUid === uid ? { ...tab, feedback: text ?? tab.storedFeedback ?? '' } : tab,
    ),
  });
}

/** Keeps two windows from overwriting each other's text. */
export const followFeedback = (store: AppStore): (() => void) =>
  onFeedbackTyped((uid, text) => showFeedback(store, uid, text));

/**
 * Tabs made in the same millisecond share the time part, so five random base-36 digits tell them
 * apart, with 36^5 = 60,466,176 possible endings.
 */
function newLiuYaoTabId(): string {
  const random = Array.from({ length: 5 }, () => Math.floor(Math.random() * 36).toString(36));
  return `ly-${Date.now().toString(36)}-${random.join('')}`;
}

function nameOf({ question, askTime, chart }: Pick<LiuYaoTab, 'question' | 'askTime' | 'chart'>) {
  return liuyaoTabName({ question, askTime, guaName: chart.benGua.name });
}

/**
 * The time stands in only when there is no question, to tell apart tabs with the same hexagram.
 */
function liuyaoTabName(input: { question: string; guaName: string; askTime: string }): string {
  const gua = input.guaName.trim() || '未知卦';
  const question = clipQuestion(input.question);
  return question
    ? `六爻 · ${question} · ${gua}`
    : `六爻 · ${gua} · ${askTimeStamp(input.askTime)}`;
}

/**
 * Gives the question in full, unlike the tab's name, which has it clipped. Without a `bianGua` the
 * hexagram is marked as unchanging.
 */
export function liuyaoTabTooltip({ question, askTime, chart }: LiuYaoTab): string {
  const changed = chart.bianGua ? ` → ${chart.bianGua.name}` : '（静卦）';
  return [
    `所问之事：${question || '（未填所问之事）'}`,
    `起卦：${askTime}`,
    `本卦：${chart.benGua.name || '—'}${changed}`,
  ].join('\u3000');
}

/** Drops unknown fields of a tab that comes from another window or a stored session. */
function cleanLiuYaoTab(tab: LiuYaoTab): LiuYaoTab {
  // Optional fields are added only if they are strings, so an absent one stays absent instead of
  // becoming an undefined key. An empty `feedback` passes the check and is kept, since it can mean
  // that the user has cleared the field.
  const { id, name, askTime, chart, savedUid, lostUid, feedback, storedFeedback } = tab;
  return {
    id,
    name,
    askTime,
    chart,
    question: textOf(tab.question),
    category: textOf(tab.category),
    ...(typeof savedUid === 'string' && { savedUid }),
    ...(typeof lostUid === 'string' && { lostUid }),
    ...(typeof feedback === 'string' && { feedback }),
    ...(typeof storedFeedback === 'string' && { storedFeedback }),
  };
}

/** The valid tabs of a stored or received list. Invalid ones are dropped. */
export function sanitizeLiuYaoTabs(value: unknown): LiuYaoTab[] {
  if (!Array.isArray(value)) return [];
  // `flatMap` filters and converts in one pass: a valid tab gives a list of one, an invalid tab an
  // empty list.
  return value.flatMap((tab: unknown) => {
    if (isValidLiuYaoTab(tab)) return [normalizeLiuYaoTab(tab)];
    console.warn(
      '[liuyao] 丢弃一个非法六爻页签（id=%s）：askTime/name/chart 缺失或不合法',
      (tab as Partial<LiuYaoTab> | null)?.id,
    );
    return [];
  });
}

/**
 * Question and category aren't part of the validity check, so a tab isn't dropped for them but
 * gets them through `textOf`. Other fields stay as they are.
 */
function normalizeLiuYaoTab(tab: LiuYaoTab): LiuYaoTab {
  return { ...tab, question: textOf(tab.question), category: textOf(tab.category) };
}

/**
 * The optional chaining makes null or a missing chart count as invalid instead of throwing, which
 * would lose the whole list. Of `yaoList` only its being an array is checked, not its entries.
 */
function isValidLiuYaoTab(value: unknown): value is LiuYaoTab {
  const tab = value as Partial<LiuYaoTab> | null | undefined;
  return Boolean(
    textOf(tab?.id) &&
    textOf(tab?.name) &&
    parseAskTime(textOf(tab?.askTime)) &&
    textOf(tab?.chart?.benGua?.name) &&
    Array.isArray(tab?.chart?.yaoList),
  );
}
