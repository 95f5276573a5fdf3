import { bookTitle, errMsg } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useState } from 'react';
import { reportError } from '../../lib/reportError';
import { useDialog } from '../../ui/DialogProvider';
import { useLoading } from '../../ui/useLoading';
import type { MaterialChoice } from './useMaterialChoice';

export interface LocalMaterials {
  isSyncing: boolean;
  /** The chosen books and the skill that are not on this computer; undefined until that is known. */
  missing: readonly string[] | undefined;
  runMatSync: () => Promise<void>;
}

/**
 * Tells which of the chosen books and skills are missing on this computer. Questions to the user's
 * own provider go without these.
 */
export function useLocalMaterials(
  isByok: boolean,
  { books, skill }: Pick<MaterialChoice, 'books' | 'skill'>,
): LocalMaterials {
  const { alert } = useDialog();
  const [isSyncing, setSyncing] = useState(false);
  const bookIds = books.map(({ assetId }) => assetId);
  const skillId = skill?.assetId;
  const { value: missing, reload } = useLoading(
    async () => (isByok ? desk.materials.missing({ books: bookIds, skillId }) : undefined),
    [isByok, bookIds, skillId],
    { keepsOld: true },
  );
  // A question also downloads the materials that it needs.
  const hearFetched = useEffectEvent(() => {
    if (missing?.length) void reload();
  });
  useEffect(() => desk.materials.onFetched(() => hearFetched()), []);
  return {
    isSyncing,
    missing,
    async runMatSync() {
      if (isSyncing) return;
      setSyncing(true);
      try {
        await desk.materials.sync({ force: false });
        const left = await desk.materials.missing({ books: bookIds, skillId }, true);
        await reload();
        const names = namesOf({ books, skill }, left);
        if (names.length > 0) await alert(`没能下载${names.join('、')}。${WITHOUT}`);
      } catch (error) {
        reportError('本地资料同步失败', error);
        await alert(`本地资料同步失败：${errMsg(error)}`);
      } finally {
        setSyncing(false);
      }
    },
  };
}

const WITHOUT = '提问时不会带上它的内容，回答也不会以它为依据。可以稍后再试，或改用官方通道。';

/** Names the chosen books and the skill that are in `ids`. */
export function namesOf(
  { books, skill }: Pick<MaterialChoice, 'books' | 'skill'>,
  ids: readonly string[],
): string[] {
  const titles = books
    .filter(({ assetId }) => ids.includes(assetId))
    .map(({ name }) => bookTitle(name));
  return skill && ids.includes(skill.assetId) ? [...titles, `技能「${skill.name}」`] : titles;
}
