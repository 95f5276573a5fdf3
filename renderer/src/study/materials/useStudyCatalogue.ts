import type { AssetProduct, AssetType, CustomSkill } from '@vondrel/bridge';
import { useEffect, useState } from 'react';
import { useLoaded } from '../../ui/useLoaded';
import { type OfficialSkill, officialSkills } from './officialSkills';
import type { AssetRow } from './studyAssetGroup';

export interface StudyCatalogue {
  /** Only entry packs, because whole books cannot be sent with questions. */
  books: readonly AssetRow[];
  skills: readonly OfficialSkill[];
  /** Undefined until they are loaded. */
  customSkills: readonly CustomSkill[] | undefined;
  /** False until everything was loaded once. Until then, a missing entry may still appear. */
  isRead: boolean;
}

type Online = Pick<StudyCatalogue, 'books' | 'skills'>;

const EMPTY: Online = { books: [], skills: [] };
/**
 * If the service cannot be reached, it is asked again after longer and longer pauses, because each
 * try is logged.
 */
const FIRST_RETRY_MS = 20_000;
const LONGEST_RETRY_MS = 600_000;

/**
 * The entry packs and skills for questions. They are loaded again after each sign-in and sign-out.
 */
export function useStudyCatalogue(): StudyCatalogue {
  const [online, setOnline] = useState<Online>();
  useEffect(() => {
    let latest = {};
    let retry: ReturnType<typeof setTimeout> | undefined;
    let wait = FIRST_RETRY_MS;
    const load = async () => {
      clearTimeout(retry);
      const mine = (latest = {});
      const [entries, skills] = await Promise.all([productsOf('ENTRY'), productsOf('SKILL')]);
      const books: readonly AssetRow[] = entries ?? (await installedEntryPacks());
      if (mine !== latest) return;
      const rows = new Map(books.map((book) => [book.assetId, book]));
      setOnline({ books: [...rows.values()], skills: officialSkills(skills ?? []) });
      if (entries && skills) return;
      retry = setTimeout(() => void load(), wait);
      wait = Math.min(wait * 2, LONGEST_RETRY_MS);
    };
    void load();
    const reload = () => {
      wait = FIRST_RETRY_MS;
      void load();
    };
    window.addEventListener('user:login-changed', reload);
    return () => {
      latest = {};
      clearTimeout(retry);
      window.removeEventListener('user:login-changed', reload);
    };
  }, []);
  const customSkills = useLoaded(() => desk.customSkill.list().catch(() => []), ['customSkills']);
  const isRead = online !== undefined && customSkills !== undefined;
  return { ...(online ?? EMPTY), customSkills, isRead };
}

/** Resolves to undefined if the service cannot be reached. */
const productsOf = (type: AssetType): Promise<AssetProduct[] | undefined> =>
  desk.pay.assetProducts(type).catch(() => undefined);

/** Installed entry packs can be used without the service. */
async function installedEntryPacks(): Promise<AssetRow[]> {
  const { list } = await desk.pack.list(true).catch(() => ({ list: [] }));
  return list
    .filter(({ book = 0, entries = 0 }) => book === 0 && entries > 0)
    .map(({ id, name = id }) => ({ assetId: id, name }));
}
