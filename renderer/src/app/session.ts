import type { PanType, TornTabs } from '@vondrel/bridge';
import { sanitizeQimenTabs } from '@vondrel/qimen';
import { moveDrafts } from '../lib/drafts';
import { keepText, keptText, storeText } from '../lib/kept';
import { readLocal, writeLocal } from '../lib/localCopy';
import { PAGE_KEYS, type PageKey } from './pageKeys';
import type { AppState, AppStore, SessionRecord } from './state';
import { sanitizeLiuYaoTabs } from './tabs/liuyaoTabs';
import { tabsToReopen } from './tabs/lostByClosing';
import { resolveActiveId } from './tabs/tabList';
import type { ChartTab } from './types';

declare global {
  /** Set in a floating window: the tabs that it was opened with. */
  var __VDL_SESSION_OVERRIDE__: Partial<SessionRecord> | undefined;
}

export const SESSION_KEY = 'vdl.session.v1';

export function loadSession(): SessionRecord {
  const override = globalThis.__VDL_SESSION_OVERRIDE__;
  if (override && hasTabs(override)) {
    const tabs = Array.isArray(override.tabs) ? override.tabs : [];
    const { activeTabId, page = 'home' } = override;
    return {
      page,
      tabs,
      activeTabId: typeof activeTabId === 'string' ? activeTabId : '',
      ...questionTabs(override),
    };
  }
  const stored = readSession();
  const tabs = stored ? stored.tabs.filter(isValidChartTab) : [];
  const families = questionTabs(stored ?? {});
  const page = stored?.page === 'qimen' && families.qimenTabs.length === 0 ? 'home' : stored?.page;
  return {
    page: restoredPage(page),
    tabs,
    activeTabId: resolveActiveId(tabs, stored?.activeTabId),
    ...families,
  };
}

function hasTabs({ tabs, qimenTabs, liuyaoTabs }: Partial<SessionRecord>): boolean {
  return [tabs, qimenTabs, liuyaoTabs].some((list) => Array.isArray(list) && list.length > 0);
}

function questionTabs(session: Partial<SessionRecord>) {
  const qimenTabs = sanitizeQimenTabs(session.qimenTabs);
  const liuyaoTabs = sanitizeLiuYaoTabs(session.liuyaoTabs);
  return {
    qimenTabs,
    activeQimenTabId: resolveActiveId(qimenTabs, session.activeQimenTabId),
    liuyaoTabs,
    activeLiuYaoTabId: resolveActiveId(liuyaoTabs, session.activeLiuYaoTabId),
  };
}

/** A book cannot be reopened, because the session does not store which one it was. */
const restoredPage = (page: unknown): PageKey =>
  PAGE_KEYS.find((key) => key === page && key !== 'bookread') ?? 'home';

const PAN_TYPES: readonly unknown[] = ['sihua', 'feixing', 'sanhe'] satisfies PanType[];

function isValidChartTab(value: unknown): value is ChartTab {
  const tab = value as Partial<ChartTab> | null;
  return (
    typeof tab?.id === 'string' &&
    typeof tab.name === 'string' &&
    typeof tab.person?.year === 'number' &&
    (tab.shushu === 'ziwei' || tab.shushu === 'char8') &&
    PAN_TYPES.includes(tab.panType)
  );
}

/** The stored session, unchecked except for its list of tabs. */
function readSession(): (Partial<SessionRecord> & { tabs: readonly unknown[] }) | null {
  try {
    const record = JSON.parse(keptText(SESSION_KEY) ?? 'null') as Partial<SessionRecord> | null;
    return record && Array.isArray(record.tabs) ? { ...record, tabs: record.tabs } : null;
  } catch {
    return null;
  }
}

const SESSION_FIELDS = [
  'page',
  'tabs',
  'activeTabId',
  'qimenTabs',
  'activeQimenTabId',
  'liuyaoTabs',
  'activeLiuYaoTabId',
] as const satisfies (keyof SessionRecord)[];

const OPENING_KEY = 'vdl.openingPage';

/**
 * Remembers a page before it is drawn, because one that hangs can't say so afterwards. Null takes
 * that back, as soon as the page has proved to live or is left.
 */
export const noteOpening = (page: PageKey | null): void => writeLocal(OPENING_KEY, page);

/** The page that hung at its last opening, if any. */
export const hungPage = (): string | null => readLocal(OPENING_KEY);

/** Stores the session now and whenever it changes. */
export function keepSession(store: AppStore): () => void {
  let saved: AppState | undefined;
  const save = () => {
    const state = store.get();
    if (SESSION_FIELDS.every((field) => state[field] === saved?.[field])) return;
    if (saved && state.page !== saved.page) noteOpening(state.page);
    saved = state;
    const session = Object.fromEntries(SESSION_FIELDS.map((field) => [field, state[field]]));
    keepText(SESSION_KEY, JSON.stringify(session));
  };
  save();
  return store.subscribe(save);
}

/**
 * Adds the tabs of floating windows that were open when the application ended to the session.
 * Resolves when the session is on the disk.
 */
export async function adoptTabs(left: readonly TornTabs[]): Promise<void> {
  if (left.length === 0) return;
  const torn = left.map(tabsToReopen);
  const record: Partial<SessionRecord> = readSession() ?? {};
  const adopted = {
    ...record,
    tabs: withTorn(
      record.tabs,
      torn.flatMap(({ tabs }) => tabs),
    ),
    qimenTabs: withTorn(
      record.qimenTabs,
      torn.flatMap(({ qimenTabs }) => qimenTabs),
    ),
    liuyaoTabs: withTorn(
      record.liuyaoTabs,
      torn.flatMap(({ liuyaoTabs }) => liuyaoTabs),
    ),
  };
  await storeText(SESSION_KEY, JSON.stringify(adopted));
}

type AnyTab = Pick<ChartTab, 'id'> & Partial<Pick<ChartTab, 'uid' | 'shushu'>>;

/**
 * A tab may exist twice. The main window's copy wins, then the one that was torn off last. Drafts
 * beside the dropped copy move to the kept one.
 */
function withTorn<Tab extends AnyTab>(own: readonly Tab[] = [], torn: readonly Tab[]): Tab[] {
  const tabs = [...own];
  for (const [index, tab] of torn.entries()) {
    const other = [...own, ...torn.slice(index + 1)].find((each) => isSameTab(tab, each));
    if (other) moveDrafts(tab.id, other.id);
    else tabs.push(tab);
  }
  return tabs;
}

/** A saved person has only one tab for each system. */
const isSameTab = (a: AnyTab, b: AnyTab) =>
  a.id === b.id || (Boolean(a.uid) && a.uid === b.uid && a.shushu === b.shushu);

export function storedPage(): PageKey | undefined {
  return readSession()?.page;
}

/** Changes the page that the next start opens with, and keeps all tabs. */
export function moveStoredPage(page: PageKey): void {
  const record = readSession();
  if (record) keepText(SESSION_KEY, JSON.stringify({ ...record, page }));
}
