/*
 * Builds chart requests and changes the state inside the page through the handle from `appOf`, so
 * that tests can open charts, close them and change settings without a click.
 */
import type { Page } from 'playwright-core';
import type { ChartTab } from '../../renderer/src/app';
import type { ChartRequest } from '../../renderer/src/app/tabs/chartTabs';
import type { PersonInput } from '../../renderer/src/birth/types';
import type { SettingKey } from '../../renderer/src/settings/table';
import { appOf } from './appState';

interface Request extends Partial<Pick<ChartTab, 'uid' | 'shushu'>> {
  name?: string;
  born?: Partial<PersonInput>;
}

/** A request for a chart; by default that of a man born 1984-02-04 23:30. */
export function chartOf({
  name = '张三',
  born,
  uid,
  shushu = 'ziwei',
}: Request = {}): ChartRequest {
  // `born` comes last and so replaces single defaults: `{ hour: 8 }` gives 08:30 on the same day.
  const person: PersonInput = {
    name,
    gender: 'male',
    year: 1984,
    month: 2,
    day: 4,
    hour: 23,
    minute: 30,
    dateType: 'solar',
    ...born,
  };
  // The hour is taken from the finished person, so a changed one is in both places. Without a
  // `uid` the request has no such field at all, rather than an undefined one.
  return { name, ...(uid && { uid }), shushu, person, origHour: person.hour };
}

/** Opens such a chart on the chart page. */
export async function openChart(page: Page, request?: Request) {
  const state = await appOf(page);
  await state.evaluate(({ actions }, chart) => {
    actions.addTab(chart);
    actions.setPage('chart');
  }, chartOf(request));
}

export async function closeCharts(page: Page) {
  const state = await appOf(page);
  await state.evaluate(({ actions, store }) => {
    for (const { id } of store.get().tabs) actions.closeTab(id);
  });
}

export async function setSetting(page: Page, key: SettingKey, value: string) {
  const state = await appOf(page);
  await state.evaluate(({ actions }, [k, v]) => actions.setSettingValue(k, v), [
    key,
    value,
  ] as const);
}
