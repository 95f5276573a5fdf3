// Turns the texts in content/ into the packs and skills that the service offers:
//   node service/scripts/make-content.mjs
// content/README.md describes the format of the texts.
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { rolldown } from 'rolldown';
import { readBook } from './readBook.mjs';
import { readEntries } from './readEntries.mjs';

const content = new URL('../content/', import.meta.url);
const root = new URL('../../', import.meta.url);

const read = (file, folder = content) => readFileSync(new URL(file, folder), 'utf8');
/**
 * Gives paths relative to `content/` with forward slashes, such as `books/name.md`; they are
 * sorted, so the result does not depend on the order of the file system.
 */
const filesOf = (folder) =>
  readdirSync(new URL(folder, content), { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map(({ parentPath, name }) =>
      `${parentPath}/${name}`.replaceAll('\\', '/').slice(fileURLToPath(content).length),
    )
    .sort();
/**
 * Cuts the first folder and the extension: `books/name.md` gives `name`.
 */
const idOf = (file) => file.slice(file.indexOf('/') + 1, file.lastIndexOf('.'));

/** The 周易, with a chapter for each hexagram. */
function zhouyi() {
  const classic = JSON.parse(read('renderer/src/texts/zhouyi.json', root));
  const titles = JSON.parse(read('renderer/src/texts/guaCi.json', root));
  const chapters = classic.map(({ index, short, judgement, tuan, xiang, lines, yong, wenyan }) => {
    // `index` counts from 1. The third and fourth words of the title are the name and the
    // trigrams.
    const [, , name, trigrams] = titles[index - 1].title.split(' ');
    // Optional sections are left out before the ids are numbered, so these have no gaps: chapter 5
    // without `wenyan` has just `5-1` and `5-2`.
    const sections = [
      [`${name} · ${trigrams}`, [judgement, tuan, xiang]],
      ['爻辞', [...lines, ...(yong ? [yong] : [])].flatMap((line) => [line.text, line.xiang])],
      ...(wenyan ? [['文言', wenyan]] : []),
    ].map(([title, texts], i) => ({
      id: `${index}-${i + 1}`,
      title,
      paras: texts.map((text) => ({ kind: 'text', text })),
    }));
    return { no: index, title: short, sections };
  });
  return { name: '周易', book: { title: '周易', chapters } };
}

/** 十干克应, from the table that the qimen boards use. */
async function ganGan() {
  const input = fileURLToPath(new URL('packages/qimen/src/ganGanTable.ts', root));
  // The TypeScript table is bundled into one module, because code imported from a data URL has no
  // folder from which relative imports could be resolved.
  const bundle = await rolldown({ input });
  const { output } = await bundle.generate({ format: 'esm' });
  const code = encodeURIComponent(output[0].code);
  const { GAN_GAN_TABLE } = await import(`data:text/javascript,${code}`);
  const entries = GAN_GAN_TABLE.map(([gans, name, grade, meaning]) => {
    // `gans` is a pair of characters, the upper stem first, and also serves as the id.
    const [over, under] = gans;
    return {
      id: gans,
      section: `${over}加${under} · ${name}`,
      vernacularText: `天盘${over}加地盘${under}，${grade === '中' ? '吉凶随门' : `${grade}格`}。${meaning}。`,
      tags: ['十干克应', `${over}加${under}`, grade === '中' ? '平' : grade],
      patternNames: name.split(/[（）、]/).filter(Boolean),
    };
  });
  return { name: '十干克应', entries };
}

export async function makeContent() {
  // Keyed by the path below `pictures/`, which is how `readBook` looks drawings up.
  const pictures = Object.fromEntries(
    filesOf('pictures').map((file) => [file.slice('pictures/'.length), read(file)]),
  );
  const packs = { zhouyi: zhouyi(), qimen_keying: await ganGan() };
  // Files come after the two generated packs, so a file with the id of one of them would replace
  // it.
  for (const file of filesOf('books')) packs[idOf(file)] = readBook(read(file), pictures);
  for (const file of filesOf('entries')) packs[idOf(file)] = readEntries(read(file));

  const skills = {};
  for (const file of filesOf('skills')) {
    // `skills/a/b/c.md` becomes the file `b/c.md` of the skill `a`.
    const [, id, ...path] = file.split('/');
    (skills[id] ??= []).push({ path: path.join('/'), content: read(file) });
  }
  return { packs, pictures, skills };
}

// Importing the module for `makeContent` writes nothing; only a direct run does.
if (import.meta.filename === process.argv[1]) {
  const made = await makeContent();
  writeFileSync(new URL('made.json', content), `${JSON.stringify(made, null, 1)}\n`);
  const { packs, skills } = made;
  console.log(`${Object.keys(packs).length} packs, ${Object.keys(skills).length} skills`);
}
