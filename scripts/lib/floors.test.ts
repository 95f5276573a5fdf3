/*
 * Runs `brokenFloors` against a small source tree in a temporary folder, which is made anew for
 * each case and deleted afterwards. Each case writes one file and compares the complete list of
 * faults. The imported modules mostly don't exist, which is fine because only paths and import
 * text are examined.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { brokenFloors } from './floors.mjs';

let root: string;
beforeEach(() => {
  root = mkdtempSync(path.join(tmpdir(), 'floors-'));
  // These two files create `renderer/src` and `main`, which `brokenFloors` lists without checking
  // that they exist. Neither may cause a fault, or every case would fail.
  write('renderer/src/lib/text.ts', '');
  write('main/requests.ts', "import { getDb } from './db/connection';");
});
afterEach(() => rmSync(root, { recursive: true }));

function write(file: string, text: string) {
  mkdirSync(path.join(root, file, '..'), { recursive: true });
  writeFileSync(path.join(root, file), text);
}

// Each row holds a file, its text and a part of the expected sentence. `requests` counts as above
// `db` because it is not among the folders: its index is -1, lower than that of any folder.
test.each([
  ['renderer/src/ui/List.tsx', "import { useApp } from '../app/user';", 'app is above ui'],
  ['renderer/src/ui/List.tsx', "import type {\n  User,\n} from '../app';", 'app is above ui'],
  ['renderer/src/ui/deep/List.tsx', "await import('../../pages/kb/Kb')", 'pages is above ui'],
  ['renderer/src/pages/kb/Kb.tsx', "export * from '../home/list';", 'no page imports another one'],
  ['main/db/dao/notes.ts', "import '../../sync/notes';", 'sync is above db'],
  ['main/db/pages.ts', "import { start } from '../requests';", 'requests is above db'],
  ['main/cellar/wine.ts', '', 'main/cellar has no place in the order'],
  ['renderer/src/pages/kb/Kb.tsx', "import '../../../../service/store';", 'past its package'],
  ['main/sync/notes.ts', "import { startService } from '../../service/service';", 'past its'],
  ['packages/liuyao/src/chart.ts', "import '../../../renderer/src/lib/text';", 'past its package'],
  ['bridge/src/desk.ts', "import { Solar } from '@vondrel/engine';", 'may only import itself'],
  ['renderer/src/ui/List.tsx', "import '../../../packages/engine/src/solar';", 'past its package'],
])('%s must not hold %j', (file, text, fault) => {
  write(file, text);
  // A list with one element also fails the test if the same import is reported twice.
  expect(brokenFloors(root)).toEqual([expect.stringContaining(fault)]);
});

// The last two rows import from `scripts/` and from a higher folder, which is allowed only because
// their names end in `.bench.ts` and `.test.ts`.
test.each([
  ['renderer/src/pages/kb/Kb.tsx', "import { List } from '../../ui/List';\nimport './deep/Kb';"],
  ['renderer/src/frame/pages.ts', "import('../pages/kb/Kb')"],
  ['main/sync/notes.ts', "import { operations } from '@vondrel/bridge';\nimport '../db/pages';"],
  ['main/db/store.bench.ts', "import { report } from '../../scripts/bench/figure';"],
  ['main/db/pages.test.ts', "import { push } from '../windows/push';"],
])('%s may hold %j', (file, text) => {
  write(file, text);
  expect(brokenFloors(root)).toEqual([]);
});
