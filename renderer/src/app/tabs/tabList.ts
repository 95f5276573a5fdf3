interface Tab {
  readonly id: string;
}

/** The tabs of one strip in order, and which one is active. */
export interface TabList<T extends Tab> {
  readonly tabs: readonly T[];
  readonly activeId: string;
}

export type CloseMode = 'all' | 'left' | 'right';

export interface TabStrip {
  activate: (id: string) => void;
  close: (id: string) => void;
  closeRun: (anchorId: string, mode: CloseMode) => void;
  move: (fromIndex: number, toIndex: number) => void;
}

/** The operations that all tab strips share. */
export function tabStrip<T extends Tab>(
  read: () => TabList<T>,
  write: (list: TabList<T>) => void,
): TabStrip {
  return {
    activate: (activeId) => write({ ...read(), activeId }),
    close: (id) => write(closeOne(read(), id)),
    closeRun: (anchorId, mode) => write(closeRun(read(), anchorId, mode)),
    move: (fromIndex, toIndex) => write({ ...read(), tabs: move(read().tabs, fromIndex, toIndex) }),
  };
}

function closeOne<T extends Tab>(list: TabList<T>, id: string): TabList<T> {
  const index = list.tabs.findIndex((tab) => tab.id === id);
  if (index < 0) return list;
  const tabs = list.tabs.toSpliced(index, 1);
  if (list.activeId !== id) return { ...list, tabs };
  return { tabs, activeId: (tabs[index] ?? tabs.at(-1))?.id ?? '' };
}

/**
 * The tabs that a command of the context menu closes: all of them, or those on one side of the
 * anchor.
 */
export function tabsOfRun<T extends Tab>(
  tabs: readonly T[],
  anchorId: string,
  mode: CloseMode,
): readonly T[] {
  const anchor = tabs.findIndex((tab) => tab.id === anchorId);
  if (anchor < 0) return [];
  return { all: tabs, left: tabs.slice(0, anchor), right: tabs.slice(anchor + 1) }[mode];
}

function closeRun<T extends Tab>(list: TabList<T>, anchorId: string, mode: CloseMode): TabList<T> {
  const closed = new Set(tabsOfRun(list.tabs, anchorId, mode));
  const tabs = list.tabs.filter((tab) => !closed.has(tab));
  const stays = tabs.some((tab) => tab.id === list.activeId);
  return { tabs, activeId: stays ? list.activeId : resolveActiveId(tabs, anchorId) };
}

function move<T>(tabs: readonly T[], fromIndex: number, toIndex: number): readonly T[] {
  const tab = tabs[fromIndex];
  if (tab === undefined || tabs[toIndex] === undefined || fromIndex === toIndex) return tabs;
  return tabs.toSpliced(fromIndex, 1).toSpliced(toIndex, 0, tab);
}

export function insertAt<T>(tabs: readonly T[], tab: T, index: number): readonly T[] {
  return tabs.toSpliced(Math.min(Math.max(index, 0), tabs.length), 0, tab);
}

export function replaceTab<T extends Tab>(tabs: readonly T[], tab: T): readonly T[] {
  return tabs.map((open) => (open.id === tab.id ? tab : open));
}

/**
 * Inserts a tab. An open tab with the same id is replaced, but fields that only it has are kept.
 */
export function takeBack<T extends Tab>(
  tabs: readonly T[],
  incoming: T,
  index: number,
): readonly T[] {
  const open = tabs.find((tab) => tab.id === incoming.id);
  return insertAt(
    tabs.filter((tab) => tab !== open),
    { ...open, ...incoming },
    index,
  );
}

/** Returns the id if a tab has it, else the id of the first tab, else an empty text. */
export function resolveActiveId(tabs: readonly Tab[], id: unknown): string {
  return (tabs.find((tab) => tab.id === id) ?? tabs[0])?.id ?? '';
}
