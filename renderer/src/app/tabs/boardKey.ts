import { moveDrafts } from '../../lib/drafts';
import type { AppState, AppStore } from '../state';
import type { ChartTab, LiuYaoTab, QimenTab, Shushu } from '../types';

/** The name of a saved person's board, whether it is open or not. */
export const personBoardKey = (shushu: Shushu, uid: string): string => `${shushu} ${uid}`;

/**
 * Names the person and the system, or the case, of a board. Half-written questions are kept under
 * this name, so that a later tab has them again. A board that isn't saved has the id of its tab.
 */
function boardKeyOf(tab: ChartTab | QimenTab | LiuYaoTab): string {
  if (!('shushu' in tab)) return tab.savedUid ?? tab.lostUid ?? tab.id;
  const uid = tab.uid ?? tab.lostUid;
  return uid ? personBoardKey(tab.shushu, uid) : tab.id;
}

const boardsOf = ({ tabs, qimenTabs, liuyaoTabs }: AppState) => [
  ...tabs,
  ...qimenTabs,
  ...liuyaoTabs,
];

export function boardKey(app: AppState, tabId: string): string {
  const tab = boardsOf(app).find(({ id }) => id === tabId);
  return tab ? boardKeyOf(tab) : tabId;
}

/** How the keys of these questions begin: those of AI 研习, and of the two kinds of reports. */
const KINDS = ['question:', 'reading:chart:', 'reading:synastry:'];

/**
 * Takes half-written questions along when a board is saved. Builds before 1.0.0 kept them under the
 * id of the tab even then, so all open boards are looked at first.
 */
export function followBoardKeys(store: AppStore): () => void {
  const known = new Map<string, string>();
  const follow = () => {
    for (const tab of boardsOf(store.get())) {
      const before = known.get(tab.id) ?? tab.id;
      const now = boardKeyOf(tab);
      known.set(tab.id, now);
      if (now !== before) for (const kind of KINDS) moveDrafts(kind + before, kind + now);
    }
  };
  follow();
  return store.subscribe(follow);
}
