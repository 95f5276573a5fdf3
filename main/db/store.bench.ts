import { randomUUID } from 'node:crypto';
import { copyFileSync, mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, test } from 'vitest';
import { figure, medianMs } from '../../scripts/bench/figure';
import { leaveArchive } from './asLeft';
import { closeDb, getDb } from './connection';
import { listNoteCounts, listNotes, saveNote } from './dao/notes';
import { getPerson, listPersons, personWriter } from './dao/persons';
import { deleteGroup } from './dao/groups';
import { addKbEntryIfAbsent, listKbEntries } from './dao/knowledge';
import { initDbAt } from './opening';
import { exportPersons, importPersons } from '../legacy/personFiles';
import { tempStore } from './tempStore';

const PERSONS = 100_000;
const keys = { key: '0123456789abcdef', iv: 'fedcba9876543210' };
const store = tempStore();
const file = join(store.temp, 'full.db');

/** Group 1 has 1,000 persons, group 2 has 10,000; every person has a note. */
beforeAll(() => {
  mkdirSync(store.userData);
  initDbAt(file);
  const write = personWriter();
  const note = getDb().prepare(
    `insert into mingpan_note (personUid, note, createTime, updateTime, noteUid, chartKey, noteTime, deleted, syncName)
     values (?, ?, ?, ?, ?, ?, ?, 0, ?)`,
  );
  getDb().transaction(() => {
    for (let n = 0; n < PERSONS; n++) {
      const time = new Date(1.6e12 + ((n * 7919) % PERSONS) * 1000)
        .toISOString()
        .slice(0, 19)
        .replace('T', ' ');
      const uid = `u_${n.toString(36)}`;
      write({
        uid,
        groupId: n < 1000 ? 1 : n < 11_000 ? 2 : 3 + (n % 3),
        name: `命主${n}`,
        gender: n % 2,
        bornDate: '1990-01-05 08:30',
        bazi: '己巳丁丑壬寅甲辰',
        dateType: 'EN',
        monthType: 'NORMAL',
        city: '北京',
        longitude: 116.407,
        latitude: 39.904,
        remark: '',
        source: 'new',
        fateCode: '',
        createTime: time,
        updateTime: time,
      });
      note.run(
        uid,
        '紫微在命，辅弼来夹。'.repeat(20),
        time,
        time,
        randomUUID(),
        'f'.repeat(40),
        1.6e12 + n,
        `命主${n}`,
      );
    }
  })();
});

afterAll(() => store.remove());

function reopen(): void {
  leaveArchive();
  initDbAt(file);
}

test('with 100,000 persons and notes', () => {
  figure('open the database', medianMs(9, reopen, 1), 'ms', 100);
  figure(
    'list a group of 1,000',
    medianMs(50, () => listPersons(1)),
    'ms',
    10,
  );
  figure(
    'list a group of 10,000',
    medianMs(20, () => listPersons(2), 3),
    'ms',
    100,
  );
  figure(
    'notes of one person',
    medianMs(200, (run) => listNotes(`u_${run.toString(36)}`)),
    'ms',
    10,
  );
  figure(
    'one person',
    medianMs(200, (run) => getPerson(`u_${run.toString(36)}`)),
    'ms',
  );
  figure(
    'count the notes of all persons',
    medianMs(9, () => listNoteCounts(), 1),
    'ms',
  );
  figure(
    'list all persons',
    medianMs(3, () => listPersons(), 1),
    'ms',
  );
  figure(
    'save a note',
    medianMs(200, (run) => saveNote(`u_${run.toString(36)}`, '批注')),
    'ms',
  );
});

test('import of 10,000 persons', () => {
  const exchange = join(store.temp, 'persons.txt');
  const some = join(store.temp, 'some.db');
  initDbAt(file);
  getDb().exec('delete from person_info where id > 10000');
  exportPersons(exchange, keys);
  closeDb();
  copyFileSync(file, some);
  initDbAt(some);
  figure(
    'import 10,000 persons',
    medianMs(5, () => importPersons(exchange, keys), 1),
    'ms',
    1000,
  );
  figure(
    'delete a group of 9,000',
    medianMs(1, () => deleteGroup(2), 0),
    'ms',
  );
});

test('20,000 knowledge entries', () => {
  initDbAt(join(store.temp, 'entries.db'));
  getDb().transaction(() => {
    for (let n = 0; n < 20_000; n++) {
      const time = `2026-01-01 00:00:${(n * 7919) % 20_000}`;
      addKbEntryIfAbsent({
        id: `off:many:${n}`,
        level: 'official',
        title: `第${n}条`,
        body: '命宫在午，七杀独坐，三方见破军贪狼。'.repeat(12),
        createTime: time,
        updateTime: time,
      });
    }
  })();
  figure(
    'list all entries',
    medianMs(20, () => listKbEntries(), 3),
    'ms',
    100,
  );
});
