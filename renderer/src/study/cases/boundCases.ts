import type { ArchiveChange } from '@vondrel/bridge';
import { createStore, type Store } from '../../app/store';
import { reportError } from '../../lib/reportError';
import { isPersonSystem } from '../studySystem';
import { type CaseCtx, caseIdOf, isSameCase, MAX_CASES, studyCaseSystem } from './caseCtx';
import { buildCasePayload, caseOfPerson, type ChartRules } from './makeCase';
import { caseOfDesc, descOfCase } from './storedCase';
import { buildChatMeta, type CaseDesc, parseChatMeta } from './studyMeta';

interface CasesState {
  /** The main one first. */
  cases: readonly CaseCtx[];
  /** Questions take the charts along. */
  isReferenced: boolean;
  /** How often those of a stored chat have taken the place of others. */
  restored: number;
}

/** The cases of a stored chat, read and not shown yet. */
interface StoredCases extends Pick<CasesState, 'cases' | 'isReferenced'> {
  unseen: readonly CaseDesc[];
}

export interface BoundCases extends Pick<Store<CasesState>, 'get' | 'subscribe'> {
  /** As a question takes them along: a conversation may last for days, and luck is told as of today. */
  ofToday: () => readonly CaseCtx[];
  /** Changes what the user sees, and what the open chat keeps of it. */
  change: (part: Partial<Pick<CasesState, 'cases' | 'isReferenced'>>) => void;
  /**
   * The board beside it shows another hour: the next question is about that. Until then the open chat
   * keeps the one of which it has spoken.
   */
  follow: (studied: CaseCtx) => void;
  /** The next question is about others than the open chat keeps. */
  isAhead: () => boolean;
  /** Another window may have told the open chat of others: the next question tells it anew. */
  tellAgain: () => void;
  /** Those of which the last question spoke. */
  spoken: () => readonly CaseCtx[];
  /** Persons whom the archive knows otherwise now: the next question takes their new charts along. */
  renew: (change: Pick<ArchiveChange, 'uids'>) => Promise<void>;
  /** For a new chat, which takes over what stands here; `adopt` tells its id. */
  meta: () => string | null;
  persistCasesMeta: (chatId: number, meta: string | null) => Promise<void>;
  adopt: (chatId: number) => void;
  readCasesMeta: (meta: string | null) => Promise<StoredCases>;
  /** Shows the cases of a stored chat, or those that were chosen for a new one. */
  restoreCasesMeta: (chatId: number | undefined, stored: StoredCases) => void;
  /** No chat is open any more; the cases stay, and those that are not seen only when told so. */
  release: (keepsUnseen?: boolean) => void;
}

/** An hour that was compared with the birth in the archive may have become that birth. */
const eachOnce = (cases: readonly CaseCtx[]): readonly CaseCtx[] =>
  cases.filter(
    (one, i) => !one.uid || cases.findIndex((each) => caseIdOf(each) === caseIdOf(one)) === i,
  );

/** The cases that a conversation is about; a face that shows `limit` of them keeps the rest. */
export function createBoundCases(readRules: () => ChartRules, limit = MAX_CASES): BoundCases {
  const store = createStore<CasesState>(
    { cases: [], isReferenced: true, restored: 0 },
    (next) => next,
  );
  /** The chat whose cases stand here. */
  let chatId: number | undefined;
  let unseen: readonly CaseDesc[] = [];
  let handedOut: CasesState | undefined;

  function meta(): string | null {
    handedOut = store.get();
    const { cases, isReferenced } = handedOut;
    return buildChatMeta([...cases.map(descOfCase), ...unseen], isReferenced);
  }
  const persistCasesMeta = (id: number, text: string | null) =>
    desk.chatHistory
      .setCase(id, text)
      .catch((error: unknown) => reportError('研习会话案例写回失败', error, { chatId: id }));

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
      // Saved since: from now on the archive tells of it.
      const isSaved = studied.uid !== main?.uid && isSameCase(studied, main);
      const set = isSaved && !isAhead() ? change : store.set;
      set({ cases: [studied] });
    },
    isAhead,
    tellAgain: () => void (handedOut = undefined),
    spoken: () => (handedOut ?? store.get()).cases,
    async renew({ uids }) {
      const renewed = new Map<CaseCtx, CaseCtx>();
      for (const each of store.get().cases) {
        const system = studyCaseSystem(each);
        if (!each.uid || !isPersonSystem(system)) continue;
        if (uids?.includes(each.uid) === false) continue;
        const row = await desk.db.getPerson(each.uid).catch(() => null);
        // Who was deleted can still be asked about.
        if (!row) continue;
        const current = caseOfPerson(row, system, readRules());
        // An hour that was tried out is the person's own once it is saved as the birth.
        if (!each.isStepped || isSameCase(each, current)) renewed.set(each, current);
      }
      if (renewed.size === 0) return;
      const set = isAhead() ? store.set : change;
      set({ cases: eachOnce(store.get().cases.map((each) => renewed.get(each) ?? each)) });
    },
    adopt(id) {
      chatId = id;
      // Changed since the chat was told.
      if (isAhead()) void persistCasesMeta(id, meta());
    },
    async readCasesMeta(text) {
      const { cases: descs, ref } = parseChatMeta(text);
      const cases = await Promise.all(
        descs.slice(0, limit).map((desc) => caseOfDesc(desc, readRules())),
      );
      return { cases: eachOnce(cases), isReferenced: ref, unseen: descs.slice(limit) };
    },
    restoreCasesMeta(id, { cases, isReferenced, unseen: others }) {
      chatId = id;
      unseen = others;
      store.set({ cases, isReferenced, restored: store.get().restored + 1 });
      handedOut = store.get();
    },
    release(keepsUnseen = false) {
      chatId = undefined;
      if (!keepsUnseen) unseen = [];
    },
  };
}
