/*
 * Reads the signed-in user's assets again whenever the uid changes, and makes no request while
 * there is none.
 */
import type { MyAssetRow } from '@vondrel/bridge';
import { useApp, useOnline } from '../../app';

export type OwnedAsset = Omit<MyAssetRow, 'assetName'> & { name: string };

/** The user's items of the catalogue. */
export function useMyAssets() {
  const uid = useApp((app) => app.user?.uid);
  return useOnline(
    async () => (uid === undefined ? undefined : (await desk.pay.myAssets()).map(named)),
    [uid],
  );
}

/**
 * Ensures that a card has something to show: name first, then assetName, then the id.
 */
const named = ({ assetName, ...row }: MyAssetRow): OwnedAsset => ({
  ...row,
  name: row.name || assetName || row.assetId,
});
