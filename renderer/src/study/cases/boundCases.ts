import type { ArchiveChange } from '@vondrel/bridge';
import { createStore, type Store } from '../../app/store';
import { reportError } from '../../lib/reportError';
import { isPersonSystem } from '../studySystem';
import { type CaseCtx, caseIdOf, isSameCase, MAX_CASES, studyCaseSystem } from './caseCtx';
import { buildCasePayload, caseOfPerson, type ChartRules } from './makeCase';
import { caseOfDesc, descOfCase } from './storedCase';
import { buildChatMeta, type CaseDesc, parseChatMeta } from './studyMeta';

interface CasesState {
  /** The main case is the first one. */
  cases: readonly CaseCtx[];
  /** True if the charts are sent with questions. */
  isReferenced: boolean;
  /** Counts how often the cases of a stored chat were shown here. */
  restored: number;
}

/** The cases of a stored chat that was read but is not shown yet. */
interface StoredCases extends Pick<CasesState, 'cases' | 'isReferenced'> {
  unseen: UnseenCases;
}

/** The cases of a stored chat that the user interface has no room for. */
interface UnseenCases {
  descs: readonly CaseDesc[];
  cases: readonly CaseCtx[];
}

const NONE: UnseenCases = { descs: [], cases: [] };

export interface BoundCases extends Pick<Store<CasesState>, 'get' | 'subscribe'> {
  /**
   * The cases as they are sent with a question. Their 大限 and 流年 are those of today, because a
   * chat may last for days.
   */
  ofToday: () => readonly CaseCtx[];
  /** Changes the cases on screen and those stored with the open chat. */
  change: (part: Partial<Pick<CasesState, 'cases' | 'isReferenced'>>) => void;
  /**
   * Call this when the board beside the chat shows another hour. The next question is about that
   * hour; until then the open chat keeps its present case.
   */
  follow: (studied: CaseCtx) => void;
  /** Tells whether the next question is about other cases than the open chat has stored. */
  isAhead: () => boolean;
  /**
   * Makes the next question store its cases again, because another window may have replaced those
   * of the chat.
   */
  storeAgain: () => void;
  /** The cases of the last question. */
  spoken: () => readonly CaseCtx[];
  /** Further cases of the open chat, which are not shown. */
  unseen: () => readonly CaseCtx[];
  rules: () => ChartRules;
  /** Updates the charts of persons who have changed in the archive, for the next question. */
  renew: (change: Pick<ArchiveChange, 'uids'>) => Promise<void>;
  /** The cases to store with a new chat. Call `adopt` when its id is known. */
  meta: () => string | null;
  persistCasesMeta: (chatId: number, meta: string | null) => Promise<void>;
  adopt: (chatId: number) => void;
  readCasesMeta: (meta: string | null) => Promise<StoredCases>;
  /** Shows the cases of a stored chat, or the ones chosen for a new chat. */
  restoreCasesMeta: (chatId: number | undefined, stored: StoredCases) => void;
  /** Call this when no chat is open any more. Hidden cases are dropped unless `keepsUnseen`. */
  release: (keepsUnseen?: boolean) => void;
}

/** Once a stepped hour is saved as the birth, the same person may be listed twice. */
const eachOnce = (cases: readonly CaseCtx[]): readonly CaseCtx[] =>
  cases.filter(
    (one, i) => !one.uid || cases.findIndex((each) => caseIdOf(each) === caseIdOf(one)) === i,
  );

/**
 * The cases of a conversation. If the user interface shows only `limit` cases, the others are kept,
 * but not shown.
 */
export function createBoundCases(readRules: () => ChartRules, limit = MAX_CASES): BoundCases {
  const store = createStore<CasesState>(
    { cases: [], isReferenced: true, restored: 0 },
    (next) => next,
  );
  /** The chat whose cases are shown. */
  let chatId: number | undefined;
  let unseen = NONE;
  let handedOut: CasesState | undefined;
  /** The copy that is stored with the chat may be older than the cases here. */
  let isCopyOlder = false;

  function meta(): string | null {
    handedOut = store.get();
    isCopyOlder = false;
    const { cases, isReferenced } = handedOut;
    return buildChatMeta([...cases.map(descOfCase), ...unseen.descs], isReferenced);
  }
  const persistCasesMeta = (id: number, text: string | null) =>
    desk.chatHistory.setCase(id, text).catch((error: unknown) => {
      // The next question tries again.
      isCopyOlder = true;
      reportError('研习会话案例写回失败', error, { chatId: id });
    });

  const isAhead = () => handedOut !== store.get();
  const change: BoundCases['change'] = (part) => {
    store.set(part);
    if (chatId !== undefined && isAhead()) void persistCasesMeta(chatId, meta());
  };

  return {
    get: store.get,
    subscribe: store.subscribe,
    ofToday: () =>
      store.get().cases.map((each) => {
        const isBazi = studyCaseSystem(each) === 'bazi' && each.person;
        return isBazi ? { ...each, ...buildCasePayload(each.person, 'bazi', readRules()) } : each;
      }),
    meta,
    persistCasesMeta,
    change,
    follow(studied) {
      const [main] = store.get().cases;
      // It is the same case, saved meanwhile, so the open chat can refer to the archive now.
      const isSaved = studied.uid !== main?.uid && isSameCase(studied, main);
      const set = isSaved && !isAhead() ? change : store.set;
      set({ cases: [studied] });
    },
    isAhead: () => isCopyOlder || isAhead(),
    storeAgain: () => void (handedOut = undefined),
    spoken: () => (handedOut ?? store.get()).cases,
    unseen: () => unseen.cases,
    rules: readRules,
    async renew({ uids }) {
      const renewed = new Map<CaseCtx, CaseCtx>();
      for (const each of [...store.get().cases, ...unseen.cases]) {
        const system = studyCaseSystem(each);
        if (!each.uid || !isPersonSystem(system)) continue;
        if (uids?.includes(each.uid) === false) continue;
        const row = await desk.db.getPerson(each.uid).catch(() => null);
        // A deleted person can still be asked about.
        if (!row) continue;
        const current = caseOfPerson(row, system, readRules());
        // A stepped hour follows the archive only once it has been saved as the birth.
        if (!each.isStepped || isSameCase(each, current)) renewed.set(each, current);
      }
      if (renewed.size === 0) return;
      const current = (each: CaseCtx) => renewed.get(each) ?? each;
      unseen = { ...unseen, cases: unseen.cases.map(current) };
      const { cases } = store.get();
      const isStored = !isAhead();
      const isShown = cases.some((each) => renewed.has(each));
      const set = isStored && isShown ? change : store.set;
      set({ cases: eachOnce(cases.map(current)) });
      // Only cases that are not shown have changed, so the open chat keeps what it has stored.
      if (isStored && !isShown) handedOut = store.get();
    },
    adopt(id) {
      chatId = id;
      // The cases have changed since `meta` was called.
      if (isAhead()) void persistCasesMeta(id, meta());
    },
    async readCasesMeta(text) {
      const { cases: descs, ref } = parseChatMeta(text);
      const cases = await Promise.all(descs.map((desc) => caseOfDesc(desc, readRules())));
      return {
        cases: eachOnce(cases.slice(0, limit)),
        isReferenced: ref,
        unseen: { descs: descs.slice(limit), cases: cases.slice(limit) },
      };
    },
    restoreCasesMeta(id, { cases, isReferenced, unseen: others }) {
      chatId = id;
      unseen = others;
      store.set({ cases, isReferenced, restored: store.get().restored + 1 });
      handedOut = store.get();
      isCopyOlder = true;
    },
    release(keepsUnseen = false) {
      chatId = undefined;
      if (!keepsUnseen) unseen = NONE;
    },
  };
}
