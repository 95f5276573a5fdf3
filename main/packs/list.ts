/*
 * Builds the list of packs by comparing the published manifest with the index of installed packs.
 * Published packs come from the manifest with a status. Installed packs that it lacks get a row
 * from their record, completed with facts read from the pack's file. Those facts are cached,
 * because reading them means parsing the whole pack.
 */
import { readFile, stat } from 'node:fs/promises';
import { setImmediate } from 'node:timers/promises';
import type { InstalledPack, PackList, PackMeta, PackRow } from '@vondrel/bridge';
import { currentApiEnv } from '../online/environment';
import { bookOf, entriesOf, packFile } from './content';
import type { PackContent } from './content';
import { UNKNOWN_VERSION } from './findPacks';
import { noteInstalled, readInstalled } from './installed';
import { fetchManifest } from './source';

type Facts = Partial<Pick<PackRow, 'name' | 'book' | 'entries'>>;

/** Cache, by path, size and time of a pack file. */
const known = new Map<string, Facts>();

/** Lists published and installed packs. If the content source can't be reached, only the latter. */
export async function listPacks(onlyInstalled = false): Promise<PackList> {
  const installed = readInstalled();
  // Undefined both when the source can't be reached and when it wasn't asked; `remoteOk` is false
  // in both cases.
  const manifest = onlyInstalled ? undefined : await publishedPacks();
  const rows = (manifest?.packages ?? []).map((pack): PackRow => {
    const found = Object.hasOwn(installed, pack.id) ? installed[pack.id] : undefined;
    const record = found && withVersion(found, pack);
    // Versions are compared for equality only: with 2 installed and 1 published, the status is
    // 'update' too.
    const isSame = record?.version === pack.version;
    const status = record ? (isSame ? 'installed' : 'update') : 'available';
    return { ...pack, kind: pack.kind ?? 'free', status, localVersion: record?.version };
  });
  const published = new Set(rows.map(({ id }) => id));
  for (const [id, record] of Object.entries(installed)) {
    // The key in the index takes precedence over the id inside the record.
    if (!published.has(id)) rows.push(await installedRow({ ...record, id }));
  }
  // Required packs come first, and within both groups the id decides.
  const rank = ({ required }: PackRow) => (required === true ? 0 : 1);
  rows.sort((one, other) => rank(one) - rank(other) || one.id.localeCompare(other.id));
  return { list: rows, remoteOk: manifest !== undefined };
}

/** Completes a record that was rebuilt from the pack's file, if the same file is published. */
function withVersion(record: InstalledPack, { version, dir, md5 }: PackMeta): InstalledPack {
  // An equal checksum shows that the installed file is the published one, so its version can be
  // taken over without a download.
  if (record.version !== UNKNOWN_VERSION || record.md5 !== md5.toLowerCase()) return record;
  const whole = { ...record, version, md5, ...(dir !== undefined && { dir }) };
  noteInstalled(record.id, whole);
  return whole;
}

const publishedPacks = () =>
  fetchManifest(currentApiEnv()).catch((error: unknown) => {
    console.info('[kbpack] 内容源暂不可达，仅列出本地内容包：', String(error));
    return undefined;
  });

async function installedRow(record: InstalledPack): Promise<PackRow> {
  const { id, fileName, dir, version, size, md5, kind = 'free' } = record;
  // A missing or damaged file costs only the facts: the pack stays in the list, under its id as
  // name.
  const facts = await factsOf(record).catch((): Facts => ({}));
  const row = { id, fileName, dir, version, size, md5, kind, localVersion: version };
  return { ...row, status: 'installed', ...facts, name: facts.name ?? id };
}

/** Reads the whole pack, then lets other requests run before the next one. */
async function factsOf(record: InstalledPack): Promise<Facts> {
  const file = packFile(record);
  const { size, mtimeMs } = await stat(file);
  // A replaced file has another size or time, hence another key, and is read again.
  const key = `${file} ${size} ${mtimeMs}`;
  let facts = known.get(key);
  if (!facts) {
    const content = JSON.parse(await readFile(file, 'utf8')) as PackContent;
    const own = Array.isArray(content) ? undefined : content.name;
    const name = typeof own === 'string' && own !== '' ? own : undefined;
    const book = bookOf(content)?.chapters.length ?? 0;
    facts = { name, book, entries: entriesOf(content).length };
    known.set(key, facts);
    // Parsing blocks the process, so it pauses after each pack that was really read; cached packs
    // skip this.
    await setImmediate();
  }
  return facts;
}
