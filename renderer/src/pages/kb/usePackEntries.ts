import { useState } from 'react';
import { useLoading } from '../../ui/useLoading';
import { keepLast } from './keepLast';
import { type PackEntry, toPackEntry } from './packEntry';

const readEntries = keepLast(async (packId) => (await desk.pack.entries(packId)).map(toPackEntry));

/** The entries of a pack, with the first one selected. Without a pack nothing is read. */
export function usePackEntries(packId: string | undefined, version: string) {
  const { value, error, reload } = useLoading(
    async () => (packId === undefined ? undefined : readEntries(packId, version)),
    [packId, version],
  );
  const [chosen, select] = useState<PackEntry>();
  const entry = value?.find((one) => one === chosen) ?? value?.[0];
  return { entries: value, entry, select, error, reload };
}
