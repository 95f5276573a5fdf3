import type { AssetProduct, AssetType, CustomSkill } from '@vondrel/bridge';
import { useEffect, useState } from 'react';
import { useLoaded } from '../../ui/useLoaded';
import { type OfficialSkill, officialSkills } from './officialSkills';
import type { AssetRow } from './studyAssetGroup';

export interface StudyCatalogue {
  /** Entry packs: whole books are not for questions. */
  books: readonly AssetRow[];
  skills: readonly OfficialSkill[];
  /** Undefined until they are read. */
  customSkills: readonly CustomSkill[] | undefined;
  /** False until everything was read once: that something is missing says nothing yet. */
  isRead: boolean;
}

type Online = Pick<StudyCatalogue, 'books' | 'skills'>;

const EMPTY: Online = { books: [], skills: [] };
/** A service that is out of reach is asked again, more and more seldom: each try goes into the log. */
const FIRST_RETRY_MS = 20_000;
const LONGEST_RETRY_MS = 600_000;

/** What questions can draw on; read again after each sign-in and sign-out. */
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

/** Nothing when the service cannot be asked. */
const productsOf = (type: AssetType): Promise<AssetProduct[] | undefined> =>
  desk.pay.assetProducts(type).catch(() => undefined);

/** What is on this computer can go along with a question all the same. */
async function installedEntryPacks(): Promise<AssetRow[]> {
  const { list } = await desk.pack.list(true).catch(() => ({ list: [] }));
  return list
    .filter(({ book = 0, entries = 0 }) => book === 0 && entries > 0)
    .map(({ id, name = id }) => ({ assetId: id, name }));
}
