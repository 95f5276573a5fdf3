import type { Database } from 'better-sqlite3';
import { CATALOGUE, packContentOf } from './content';
import type { PackContent } from './content';

export interface PublishedPack {
  packId: string;
  version: string;
  content: PackContent;
  /** Listed in place of the right checksum, to test a damaged download. */
  md5?: string;
}

export const PACK_TABLES = `
  create table if not exists published_pack (
    packId text primary key,
    version text not null,
    content text not null,
    md5 text
  );`;

/** The current content of a pack. Undefined for skills and for packs that are only announced. */
export function publishedPack(db: Database, packId: string): PublishedPack | undefined {
  const row = db
    .prepare<
      [string],
      Omit<PublishedPack, 'content' | 'md5'> & { content: string; md5: string | null }
    >('select * from published_pack where packId = ?')
    .get(packId);
  if (row)
    return { ...row, content: JSON.parse(row.content) as PackContent, md5: row.md5 ?? undefined };
  const content = packContentOf(packId);
  const { version = '' } = CATALOGUE.find(({ assetId }) => assetId === packId) ?? {};
  return content && { packId, version, content };
}

/** Publishes a new pack or another version, which replaces the pack made from `content/`. */
export function publishPack(db: Database, { packId, version, content, md5 }: PublishedPack): void {
  db.prepare('insert or replace into published_pack values (?, ?, ?, ?)').run(
    packId,
    version,
    JSON.stringify(content),
    md5 ?? null,
  );
}
