import type { AssetProduct, AssetType, CustomSkillRow } from '@vondrel/bridge';
import { useEffect, useState } from 'react';
import { useLoaded } from '../../ui/useLoaded';
import { type OfficialSkill, officialSkills } from './officialSkills';
import type { AssetRow } from './studyAssetGroup';

export interface StudyCatalogue {
  /** Entry packs: whole books are not for questions. */
  books: readonly AssetRow[];
  skills: readonly OfficialSkill[];
  /** Undefined until they are read. */
  customSkills: readonly CustomSkillRow[] | undefined;
}

const EMPTY = { books: [], skills: [] };

/** What questions can draw on; read again after each sign-in and sign-out. */
export function useStudyCatalogue(): StudyCatalogue {
  const [online, setOnline] = useState<Omit<StudyCatalogue, 'customSkills'>>(EMPTY);
  useEffect(() => {
    let latest = {};
    const load = async () => {
      const mine = (latest = {});
      const [books, skills] = await Promise.all([productsOf('ENTRY'), productsOf('SKILL')]);
      if (mine !== latest) return;
      const rows = new Map(books.map((book) => [book.assetId, book]));
      setOnline({ books: [...rows.values()], skills: officialSkills(skills) });
    };
    void load();
    const reload = () => void load();
    window.addEventListener('user:login-changed', reload);
    return () => {
      latest = {};
      window.removeEventListener('user:login-changed', reload);
    };
  }, []);
  const customSkills = useLoaded(() => desk.customSkill.list().catch(() => []), ['customSkills']);
  return { ...online, customSkills };
}

const productsOf = (type: AssetType): Promise<AssetProduct[]> =>
  desk.pay.assetProducts(type).catch(() => []);
