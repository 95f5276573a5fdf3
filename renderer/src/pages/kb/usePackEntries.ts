import { errMsg } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useState } from 'react';
import { useDialog } from '../../ui/DialogProvider';
import { type PackEntry, toPackEntry } from './packEntry';

interface Read {
  /** The id and the version of the pack. */
  of: string;
  entries: readonly PackEntry[];
  selected: number;
}

const NOTHING: Read = { of: '', entries: [], selected: -1 };

/**
 * The entries of a pack, with the first one selected. When the pack changes, the old entries are
 * gone at once, and a late answer for the old pack is dropped. Without a pack nothing is read.
 */
export function usePackEntries(packId: string | undefined, version: string) {
  const { alert } = useDialog();
  const [read, setRead] = useState(NOTHING);
  const wanted = packId === undefined ? '' : `${packId} ${version}`;

  const isRead = read.of === wanted;
  const tell = useEffectEvent((error: unknown) => alert(`词条加载失败：${errMsg(error)}`));
  useEffect(() => {
    if (packId === undefined || isRead) return undefined;
    let isWanted = true;
    desk.pack.entries(packId).then(
      (raw) => {
        if (isWanted) setRead({ of: wanted, entries: raw.map(toPackEntry), selected: 0 });
      },
      (error: unknown) => {
        if (isWanted) void tell(error);
      },
    );
    return () => {
      isWanted = false;
    };
  }, [wanted, packId, isRead]);

  return {
    ...(isRead ? read : NOTHING),
    isRead,
    select: (selected: number) => setRead((now) => ({ ...now, selected })),
  };
}
