import type { ArchiveChange } from '@vondrel/bridge';
import { createStore, type Store } from '../../app/store';
import { reportError } from '../../lib/reportError';
import { isPersonSystem } from '../studySystem';
import { type CaseCtx, MAX_CASES, studyCaseSystem, studySentCases } from './caseCtx';
import { caseOfPerson, type ChartRules } from './makeCase';
import { caseOfDesc, descOfCase } from './storedCase';
import { buildChatMeta, type CaseDesc, parseChatMeta } from './studyMeta';

interface CasesState {
  /** The main one first. */
  cases: readonly CaseCtx[];
  /** Questions take the charts along. */
  isReferenced: boolean;
  /** Those of a stored chat are still being read: nothing can be changed yet. */
  isRestoring: boolean;
}

export interface BoundCases extends Pick<Store<CasesState>, 'get' | 'subscribe'> {
  /** Changes what the user sees, and what the open chat keeps of it. Nothing while it is restored. */
  change: (part: Partial<Pick<CasesState, 'cases' | 'isReferenced'>>) => void;
  /** Persons whom the archive knows otherwise now: the next question takes their new charts along. */
  renew: (change: Pick<ArchiveChange, 'uids'>) => Promise<void>;
  /** For a new chat, which takes over what stands here; `adopt` tells its id. */
  meta: () => string | null;
  persistCasesMeta: (chatId: number, meta: string | null) => Promise<void>;
  adopt: (chatId: number) => void;
  /** Shows the cases of a stored chat and answers the names of those that its questions took along. */
  restoreCasesMeta: (chatId: number, stored: string | null) => Promise<string[]>;
  /** No chat is open any more; the cases stay. */
  release: () => void;
}

/** The cases that a conversation is about; a face that shows `limit` of them keeps the rest. */
export function createBoundCases(readRules: () => ChartRules, limit = MAX_CASES): BoundCases {
  const store = createStore<CasesState>(
    { cases: [], isReferenced: true, isRestoring: false },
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

  const change: BoundCases['change'] = (part) => {
    if (store.get().isRestoring) return;
    store.set(part);
    if (chatId !== undefined && handedOut !== store.get()) void persistCasesMeta(chatId, meta());
  };

  return {
    get: store.get,
    subscribe: store.subscribe,
    meta,
    persistCasesMeta,
    change,
    async renew({ uids }) {
      const renewed = new Map<CaseCtx, CaseCtx>();
      for (const each of store.get().cases) {
        const system = studyCaseSystem(each);
        if (!each.uid || !isPersonSystem(system) || uids?.includes(each.uid) === false) continue;
        const row = await desk.db.getPerson(each.uid).catch(() => null);
        // Who was deleted can still be asked about.
        if (row) renewed.set(each, caseOfPerson(row, system, readRules()));
      }
      if (renewed.size > 0) {
        change({ cases: store.get().cases.map((each) => renewed.get(each) ?? each) });
      }
    },
    adopt(id) {
      chatId = id;
      // Changed since the chat was told.
      if (handedOut !== store.get()) void persistCasesMeta(id, meta());
    },
    async restoreCasesMeta(id, stored) {
      chatId = undefined;
      const { cases: descs, ref } = parseChatMeta(stored);
      unseen = descs.slice(limit);
      store.set({ cases: [], isReferenced: ref, isRestoring: true });
      const started = store.get();
      const cases = await Promise.all(
        descs.slice(0, limit).map((desc) => caseOfDesc(desc, readRules())),
      );
      const names = studySentCases(cases).map(({ name }) => name);
      // Another chat was opened meanwhile, or none.
      if (store.get() !== started) return names;
      chatId = id;
      store.set({ cases, isRestoring: false });
      handedOut = store.get();
      return names;
    },
    release() {
      chatId = undefined;
      unseen = [];
      store.set({ isRestoring: false });
    },
  };
}
