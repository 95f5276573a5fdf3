import { service } from '@vondrel/bridge';
import type { MaterialItem, MaterialSyncResult } from '@vondrel/bridge';
import { readLocal } from '../../online/localUser';
import { request } from '../../online/request';
import { bookLocalReady, ensureBookPack } from './books';
import type { Ensured } from './books';
import { installedSkill } from './skillFiles';
import { ensureSkillBundle, skillLocalReady } from './skills';

const KINDS: Record<string, MaterialItem['kind']> = {
  ENTRY: 'entry',
  BOOK: 'book',
  SKILL: 'skill',
};

type Owned = Pick<MaterialItem, 'assetId' | 'kind' | 'name'>;

let running: Promise<MaterialSyncResult> | undefined;

/**
 * Downloads the books and skills that the user owns and this computer lacks. A call during a run
 * joins that run. Throws if the service doesn't tell what the user owns; a single item that fails
 * is returned with its reason.
 */
export function syncOwnedMaterials({ force = false } = {}): Promise<MaterialSyncResult> {
  running ??= syncAll(force).finally(() => (running = undefined));
  return running;
}

async function syncAll(force: boolean): Promise<MaterialSyncResult> {
  const result: MaterialSyncResult = { books: [], skills: [], fetched: 0 };
  for (const item of await ownedMaterials()) {
    const isSkill = item.kind === 'skill';
    const ensured = isSkill
      ? await ensureSkillBundle(item.assetId, force)
      : await ensureBookPack(item.assetId);
    (isSkill ? result.skills : result.books).push(syncedItem(item, ensured));
    if (ensured.ok) result.fetched++;
  }
  if (result.fetched > 0) {
    const count = (items: MaterialItem[]) =>
      `${items.filter(({ ready }) => ready).length}/${items.length}`;
    console.info(
      `[materials] 本地内容同步完成：书 ${count(result.books)}、技能 ${count(result.skills)}`,
    );
  }
  return result;
}

function syncedItem(item: Owned, { ok, version, reason }: Ensured): MaterialItem {
  if (!ok) return { ...item, ready: false, reason };
  return { ...item, ready: true, version, syncedAt: new Date().toISOString() };
}

/** What the user owns, in the service's order; empty if the user isn't signed in. */
async function ownedMaterials(): Promise<Owned[]> {
  if (!readLocal()) return [];
  const assets = await request(service.ai.ownedAssets, undefined);
  return assets.flatMap(({ assetId, assetType, name }) => {
    const kind = KINDS[assetType];
    return kind ? [{ assetId, kind, name }] : [];
  });
}

/** Lists what the user owns and whether it is on this computer. Downloads nothing. */
export async function listMaterials(): Promise<MaterialItem[]> {
  const owned = await ownedMaterials().catch(() => []);
  return owned.map((item) => {
    if (item.kind !== 'skill') {
      const ready = bookLocalReady(item.assetId);
      return { ...item, ready, ...(!ready && { reason: '本地内容包未下载' }) };
    }
    const { version, syncedAt } = installedSkill(item.assetId) ?? {};
    const ready = skillLocalReady(item.assetId);
    return { ...item, ready, version, syncedAt, ...(!ready && { reason: '技能内容未下载' }) };
  });
}

/** Downloads every skill again, and the books that are missing. */
export async function checkContentUpdates(): Promise<
  MaterialSyncResult & { versionRefreshed: boolean }
> {
  const versionRefreshed = readLocal() !== undefined;
  return { ...(await syncOwnedMaterials({ force: true })), versionRefreshed };
}

/** Downloads the books and the skill that a question needs. An installed skill isn't updated. */
export async function ensureMaterials({
  books = [],
  skillId,
}: {
  books?: string[];
  skillId?: string;
}): Promise<void> {
  for (const id of books) {
    if (bookLocalReady(id)) continue;
    const { ok, reason } = await ensureBookPack(id);
    if (!ok) console.warn(`[materials] 本次未能取得书籍内容 ${id}：${reason}`);
  }
  if (!skillId || installedSkill(skillId)) return;
  const { ok, reason } = await ensureSkillBundle(skillId, false);
  if (!ok) console.warn(`[materials] 本次未能取得技能内容 ${skillId}：${reason}`);
}

/** Those of these books, and the skill, that are not on this computer. */
export function missingMaterials({ books, skillId }: { books: string[]; skillId?: string }) {
  const missing = books.filter((id) => !bookLocalReady(id));
  return skillId && !skillLocalReady(skillId) ? [...missing, skillId] : missing;
}
