import { readFileSync } from 'node:fs';
import path from 'node:path';
import { factsOf } from './packages.mjs';
import { filesIn } from './zip.mjs';

const here = path.join(import.meta.dirname, 'licenses');

/** The licences of Node.js and of these packages, as one text. */
export function licensesOf(folders) {
  const known = folders.map((folder) => {
    const { name, version, license } = factsOf(folder);
    const find = (pattern) =>
      filesIn(folder).filter((file) => pattern.test(path.relative(folder, file)));
    const own = find(/^(third.party.)?(licen[cs]e|notice|copying)/i);
    // Packages that only contain a library list the licences of its parts in their readme.
    const files = own.length > 0 ? own : find(/^readme/i);
    return partOf(`${name} ${version}`, license, files);
  });
  const texts = ['LGPL-3.0', 'GPL-3.0'].map((name) =>
    partOf(name, '', [path.join(here, `${name}.txt`)]),
  );
  const runtime = partOf(`Node.js ${process.version}`, '', [path.join(here, 'Node.js.txt')]);
  return [...known.sort(), ...texts, runtime].join('\n\n');
}

function partOf(title, license, files) {
  const line = '='.repeat(80);
  const texts = files.map((file) => readFileSync(file, 'utf8').trim());
  return [line, [title, license].filter(Boolean).join(' · '), line, '', ...texts].join('\n');
}
