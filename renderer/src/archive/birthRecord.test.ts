import type { PersonRow } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { fakePage } from '../lib/fakePage';
import { restateBirths } from './birthRecord';

test('a changed rule updates stored pillars and branches, except without a birth date', async () => {
  const person = (uid: string, bornDate: string) =>
    ({ uid, name: uid, gender: 1, bornDate, bazi: '甲子丙寅戊辰壬子' }) as PersonRow;
  const persons = [
    person('whole', '1984-02-04 23:30'),
    person('month', '1984-02'),
    person('none', ''),
    // Corrected in the archive while the other births are recalculated.
    person('corrected', '1984-02-04 23:30'),
  ];
  const now = new Map(persons.map((row) => [row.uid, row]));
  now.set('corrected', person('corrected', '1984-02-04 08:30'));
  const stats = persons.map(({ uid }) => ({ uid, mingDizhi: '子', ziweiDizhi: '丑' }));
  const { sent } = fakePage({
    'db.listPersons': () => Promise.resolve(persons),
    'db.listPersonStats': () => Promise.resolve(stats),
    'db.getPerson': (uid: string) => Promise.resolve(now.get(uid)),
  });
  await restateBirths({ 'mingpan.bazi.splitzi': 'true' });
  const written = sent.filter(([name]) => /update|upsert/.test(String(name)));
  expect(written).toEqual([
    ['db.updatePersonBazi', 'whole', '甲子丙寅己巳甲子'],
    ['db.upsertPersonStat', 'whole', '寅', '辰'],
  ]);
});
