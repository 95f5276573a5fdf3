/*
 * Checks how open charts follow an archive whose content changes between steps. The app is never
 * started, so charts are updated only when a test calls `follow`.
 */
import type { PersonRow } from '@vondrel/bridge';
import { beforeEach, expect, test } from 'vitest';
import { fakePage } from '../lib/fakePage';
import { type App, createApp } from './createApp';
import { followPersons } from './followPersons';

let archive: Record<string, Partial<PersonRow>>;
let app: App;
beforeEach(() => {
  // Looks up `archive` at each call, so a test can replace the whole object at any time.
  fakePage({ 'db.getPerson': (uid: string) => Promise.resolve(archive[uid] ?? null) });
  app = createApp(true);
});

const born = {
  gender: 'male',
  year: 1984,
  month: 2,
  day: 4,
  minute: 0,
  dateType: 'solar',
} as const;
const open = (uid: string, hour: number) =>
  app.actions.addTab({
    name: '张三',
    uid,
    shushu: 'ziwei',
    person: { ...born, name: '张三', hour },
    origHour: hour,
  });
const row = (bornDate: string) => ({ name: '张三', gender: 1, bornDate });
/**
 * Without an argument, any person may have changed.
 */
const follow = (changed?: string[]) => followPersons(app.store, app.actions, changed);
const tab = () => app.store.get().tabs[0];

test('a chart finds its person again in each archive that knows them', async () => {
  const id = open('a', 8);
  archive = {};
  await follow();
  expect(tab()?.uid).toBeUndefined();
  // The chart now has `b` but must still remember `a`: it goes back to `a` when only `a` exists,
  // and then to `b` again.
  app.actions.setTabUid(id, 'b');
  archive = { a: row('1984-02-04 09:00') };
  await follow();
  expect(tab()).toMatchObject({ uid: 'a', person: { hour: 9 } });
  archive = { b: row('1984-02-04 08:00') };
  await follow();
  expect(tab()).toMatchObject({ uid: 'b', person: { hour: 8 } });
});

test('a birth that the archive has lost stays on the board, but a chart with a default date is closed', async () => {
  open('a', 8);
  // Without a day there is no full birth. The board's 4 February, 8:00 is not the filled-in
  // default, so it stays; the later chart with day 1 and hour 12 is.
  archive = { a: row('1984-02') };
  await follow(['a']);
  expect(tab()).toMatchObject({ uid: 'a', person: { hour: 8 } });
  app.actions.closeTab(tab()!.id);
  // A build before 1.0.0 opened this chart for a person without a full birth date.
  app.actions.addTab({
    name: '张三',
    uid: 'a',
    shushu: 'ziwei',
    person: { ...born, name: '张三', day: 1, hour: 12 },
    origHour: 12,
  });
  await follow();
  expect(tab()).toBeUndefined();
});

test('an hour that the archive knows by now is no longer called unknown', async () => {
  archive = { a: row('1984-02-04') };
  open('a', 8);
  await follow();
  expect(tab()?.person).toMatchObject({ hour: 12, isHourUnknown: true });
  // The hour is 12 before and after, so only the flag shows the difference.
  archive = { a: row('1984-02-04 12:00') };
  await follow();
  expect(tab()?.person.isHourUnknown).toBeUndefined();
});
