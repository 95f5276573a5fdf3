import type { TornTabs } from '@vondrel/bridge';
import { formatAskTime } from '@vondrel/qimen';
import { momentOfChart } from '../../birth/storedBirth';
import type { AppState } from '../state';
import type { ChartTab, LiuYaoTab, QimenTab } from '../types';
import { personAsOpened, samePerson } from './chartTabs';

type Tabs = Pick<AppState, 'tabs' | 'qimenTabs' | 'liuyaoTabs'>;

/**
 * The tabs with these ids whose boards would be gone for good: they are in no archive, and the user
 * can't get them back with one press.
 */
export function lostByClosing(
  ids: readonly string[],
  { tabs, qimenTabs, liuyaoTabs }: Tabs,
): (ChartTab | QimenTab | LiuYaoTab)[] {
  const isClosed = ({ id }: { id: string }) => ids.includes(id);
  const staying = tabs.filter((tab) => !isClosed(tab));
  // 紫微 and 八字 of one birth lead to each other.
  const isLost = (tab: ChartTab) =>
    !tab.uid &&
    !tab.isInferred &&
    !(tab.isOfPresent && isPresentHour(momentOfChart(personAsOpened(tab)))) &&
    !staying.some((other) => samePerson(tab, other));
  return [
    ...tabs.filter((tab) => isClosed(tab) && isLost(tab)),
    ...qimenTabs.filter((tab) => isClosed(tab) && !tab.savedUid && !isOfNow(tab, tab.baseAskTime)),
    ...liuyaoTabs.filter(
      (tab) =>
        isClosed(tab) &&
        !tab.savedUid &&
        !(tab.chart.method === 'TIME' && isOfNow(tab, tab.askTime)),
    ),
  ];
}

/** The tabs of a floating window that the main one opens after that window is gone. */
export function tabsToReopen({ isClosed, ...left }: TornTabs): Tabs {
  const { tabs, qimenTabs, liuyaoTabs } = left as Tabs;
  if (!isClosed) return { tabs, qimenTabs, liuyaoTabs };
  const ids = [...tabs, ...qimenTabs, ...liuyaoTabs].map(({ id }) => id);
  const lost: readonly object[] = lostByClosing(ids, { tabs, qimenTabs, liuyaoTabs });
  const isLost = (tab: object) => lost.includes(tab);
  return {
    tabs: tabs.filter(isLost),
    qimenTabs: qimenTabs.filter(isLost),
    liuyaoTabs: liuyaoTabs.filter(isLost),
  };
}

/** A new board has the current time and no question, so it would be the same one. */
const isOfNow = ({ question }: Pick<QimenTab, 'question'>, askTime: string) =>
  !question && isPresentHour(askTime);

const isPresentHour = (time: string) =>
  doubleHourOf(time) === doubleHourOf(formatAskTime(new Date()));

/** The date with the number of the 时辰. */
function doubleHourOf(moment: string): string {
  const [date = '', time = ''] = moment.split(/[ T]/);
  return `${date} ${Math.floor((Number.parseInt(time, 10) + 1) / 2)}`;
}
