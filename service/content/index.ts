/*
 * Looks up generated content by product id and turns a pack into the bytes that are published.
 */
import type { PackBook, RawPackEntry } from '@vondrel/bridge';
import { packContainer } from './container';
import made from './made.json';

export { CATALOGUE, CATEGORIES } from './catalogue';
export type { CatalogueItem } from './catalogue';

export interface PackContent {
  name: string;
  entries?: RawPackEntry[];
  book?: PackBook;
}

const { packs, pictures, skills } = made as unknown as {
  packs: Record<string, PackContent>;
  pictures: Record<string, string>;
  skills: Record<string, { path: string; content: string }[]>;
};

/** Undefined for skills, and for packs that are only announced. */
export function packContentOf(assetId: string): PackContent | undefined {
  return packs[assetId];
}

/** A pack as it is published: JSON, or a container when the book has drawings. */
export function packFileOf(content: PackContent): Buffer {
  const json = JSON.stringify(content);
  // Walks chapters, sections and paragraphs; a missing level counts as empty, so a pack without a
  // book has no drawings.
  const drawings = (content.book?.chapters ?? [])
    .flatMap(({ sections = [] }) => sections)
    .flatMap(({ paras = [] }) => paras)
    .flatMap(({ src }) => (src?.startsWith('img/') ? [src] : []));
  if (drawings.length === 0) return Buffer.from(json);
  // The container keeps the full `src` as path, while `made.json` omits the prefix: `img/a.svg` is
  // looked up as `a.svg`. A drawing used twice is stored once.
  return packContainer(
    json,
    Object.fromEntries(drawings.map((src) => [src, pictures[src.slice('img/'.length)] ?? ''])),
  );
}

export function skillFilesOf(skillId: string): { path: string; content: string }[] | undefined {
  return skills[skillId];
}
