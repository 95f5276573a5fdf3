import type { ArchiveChange, LiuYaoCaseRow, Maybe, QimenCaseRow } from '@vondrel/bridge';
import { readShownRows } from './readShownRows';
import type { AppStore } from './state';
import { qimenTabOfCase } from './tabs/qimenTabs';
import type { LiuYaoTab } from './types';

/** Updates open boards to their stored cases. A board whose case was deleted becomes unsaved. */
export async function followCases(store: AppStore, changed: ArchiveChange['uids']): Promise<void> {
  const { qimenTabs, liuyaoTabs } = store.get();
  const qimen = await followed(qimenTabs, changed, desk.qimen.getCase, qimenTabOfCase);
  if (qimen) store.set({ qimenTabs: store.get().qimenTabs.map(qimen) });
  const liuyao = await followed(liuyaoTabs, changed, desk.liuyao.getCase, liuyaoTabOfCase);
  if (liuyao) store.set({ liuyaoTabs: store.get().liuyaoTabs.map(liuyao) });
}

/** Renames or clears a category on boards without a case. */
export function followCategory(store: AppStore, [from, to]: [from: string, to: string]): void {
  const isFiled = (tab: CaseTab) => !tab.savedUid && tab.category === from;
  const { qimenTabs, liuyaoTabs } = store.get();
  if (![...qimenTabs, ...liuyaoTabs].some(isFiled)) return;
  store.set({
    qimenTabs: qimenTabs.map((tab) => (isFiled(tab) ? { ...tab, category: to } : tab)),
    liuyaoTabs: liuyaoTabs.map((tab) => (isFiled(tab) ? withCategory(tab, to) : tab)),
  });
}

interface CaseTab {
  savedUid?: string;
  lostUid?: string;
  category: string;
}

/** Returns a function that updates a tab, or undefined if no tab changes. */
async function followed<Tab extends CaseTab, Row extends QimenCaseRow | LiuYaoCaseRow>(
  tabs: readonly Tab[],
  changed: ArchiveChange['uids'],
  getCase: (uid: string) => Promise<Maybe<Row>>,
  tabOfCase: (tab: Tab, row: Row) => Tab,
): Promise<((tab: Tab) => Tab) | undefined> {
  const shownBy = ({ savedUid, lostUid }: Tab) => ({ uid: savedUid, lostUid });
  const failure = '起盘标签未能随案例更新';
  const rowOf = await readShownRows(tabs.map(shownBy), changed, getCase, failure);
  const follow = (tab: Tab): Tab => {
    const found = rowOf(shownBy(tab));
    if (found) {
      const { uid, row } = found;
      const lostUid = uid === tab.savedUid ? tab.lostUid : tab.savedUid;
      return unlessSame(tab, tabOfCase({ ...tab, savedUid: uid, lostUid }, row));
    }
    if (found === undefined || !tab.savedUid) return tab;
    return { ...tab, savedUid: undefined, lostUid: tab.savedUid, storedFeedback: undefined };
  };
  return tabs.some((tab) => follow(tab) !== tab) ? follow : undefined;
}

/** Keeps the old object if nothing has changed, because a new one redraws the board. */
function unlessSame<Tab extends object>(tab: Tab, next: Tab): Tab {
  const fields = Object.keys(next) as (keyof Tab)[];
  return fields.every((field) => tab[field] === next[field]) ? tab : next;
}

/** The chart has its own copy of the category. */
const withCategory = (tab: LiuYaoTab, category: string): LiuYaoTab =>
  tab.category === category ? tab : { ...tab, category, chart: { ...tab.chart, category } };

/** Keeps 验卦 text that the user has typed and not saved yet. */
function liuyaoTabOfCase(tab: LiuYaoTab, row: LiuYaoCaseRow): LiuYaoTab {
  const { feedback = '', storedFeedback = '' } = tab;
  const stored = row.feedback ?? '';
  return {
    ...withCategory(tab, row.category ?? ''),
    storedFeedback: stored,
    feedback: feedback === storedFeedback ? stored : feedback,
  };
}
