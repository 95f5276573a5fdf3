import { errMsg } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useState } from 'react';
import { reportError } from '../../lib/reportError';
import { useDialog } from '../../ui/DialogProvider';

export interface LocalMaterials {
  isSyncing: boolean;
  /** How many of these are missing on this computer; undefined until that is known. */
  missingOf: (assetIds: readonly string[]) => number | undefined;
  runMatSync: () => Promise<void>;
}

/**
 * Tells which books and skills are on this computer. Questions to the user's own provider use these
 * copies.
 */
export function useLocalMaterials(isByok: boolean): LocalMaterials {
  const { alert } = useDialog();
  const [missing, setMissing] = useState<ReadonlySet<string>>();
  const [isSyncing, setSyncing] = useState(false);
  const load = () =>
    desk.materials.list().then(
      (items) =>
        setMissing(new Set(items.filter(({ ready }) => !ready).map(({ assetId }) => assetId))),
      () => setMissing((known) => known ?? new Set()),
    );
  useEffect(() => {
    if (isByok) void load();
  }, [isByok]);
  // A question also downloads the materials that it needs.
  const hearFetched = useEffectEvent(() => {
    if (isByok && missing?.size) void load();
  });
  useEffect(() => desk.materials.onFetched(() => hearFetched()), []);
  return {
    isSyncing,
    missingOf: (assetIds) => missing && assetIds.filter((id) => missing.has(id)).length,
    async runMatSync() {
      if (isSyncing) return;
      setSyncing(true);
      try {
        await desk.materials.sync({ force: false });
        await load();
      } catch (error) {
        reportError('本地资料同步失败', error);
        await alert(`本地资料同步失败：${errMsg(error)}`);
      } finally {
        setSyncing(false);
      }
    },
  };
}
