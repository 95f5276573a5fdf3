import { errMsg } from '@vondrel/bridge';
import type { AssetType, MyAssetRow } from '@vondrel/bridge';
import { useEffect, useState } from 'react';
import { useApp } from '../../app';

export type OwnedAsset = Omit<MyAssetRow, 'assetName'> & { name: string };

/**
 * The user's items of the catalogue. After a change of user, `isLoading` is true until the new ones
 * are read.
 */
export function useMyAssets() {
  const uid = useApp((app) => app.user?.uid);
  const isSignedOut = useApp((app) => app.userReady && !app.user);
  const [tries, setTries] = useState(0);
  const [answer, setAnswer] = useState({ to: '', rows: [] as readonly OwnedAsset[], error: '' });
  const asked = uid ? `${uid} ${tries}` : '';

  useEffect(() => {
    if (!asked) return undefined;
    let isLatest = true;
    desk.pay.myAssets().then(
      (rows) => {
        const owned = Array.isArray(rows) ? rows.map(named) : [];
        if (isLatest) setAnswer({ to: asked, rows: owned, error: '' });
      },
      (error: unknown) => {
        if (isLatest) setAnswer({ to: asked, rows: [], error: errMsg(error) });
      },
    );
    return () => {
      isLatest = false;
    };
  }, [asked]);

  const { rows, error } = answer;
  return {
    isSignedOut,
    isLoading: !asked || answer.to !== asked,
    error,
    hasAny: rows.length > 0,
    ofType: (type: AssetType) => rows.filter(({ assetType }) => assetType === type),
    reload: () => setTries(tries + 1),
  };
}

const named = ({ assetName, ...row }: MyAssetRow): OwnedAsset => ({
  ...row,
  name: row.name || assetName || row.assetId,
});
