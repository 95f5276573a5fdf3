import { service } from '@vondrel/bridge';
import type { MaterialItem, MaterialSyncResult, OwnedAsset } from '@vondrel/bridge';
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
 * Fetches what the user owns and this computer lacks. One run at a time: who comes later joins it. Fails
 * when the service does not tell what the user owns; a single item that cannot be had only says why.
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

/** In the order of the service's list; nothing while nobody is signed in. */
async function ownedMaterials(): Promise<Owned[]> {
  if (!readLocal()) return [];
  const assets = (await request(service.ai.ownedAssets, undefined)) as OwnedAsset[] | null;
  return (assets ?? []).flatMap(({ assetId, assetType, name }) => {
    const kind = KINDS[assetType];
    return kind ? [{ assetId, kind, name }] : [];
  });
}

/** What the user owns, and what of it is on this computer. Fetches nothing of it. */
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

/** Asks for every skill anew. */
export async function checkContentUpdates(): Promise<
  MaterialSyncResult & { versionRefreshed: boolean }
> {
  const versionRefreshed = readLocal() !== undefined;
  return { ...(await syncOwnedMaterials({ force: true })), versionRefreshed };
}

/** Fetches what one question needs. A skill that was fetched before is left as it is. */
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
