import { event, inPage, request } from '../declare';
import type {
  InstalledPack,
  PackBook,
  PackList,
  PackProgress,
  RawPackEntry,
  SilentFailure,
} from '../records/packs';

/** Books and entry packs on this computer. */
export const pack = {
  /** With `onlyInstalled` it does not ask the content source, so the list comes at once. */
  list: request<[onlyInstalled?: boolean], PackList>(),
  download: request<[packId: string], InstalledPack>(),
  delete: request<[packId: string], void>(),
  /** Empty if the pack is not installed. */
  entries: request<[packId: string], RawPackEntry[]>(),
  book: request<[packId: string], PackBook | null>(),
  /** Downloads new versions of installed packs, at most once in ten minutes. */
  silentCheck: request<[], void>(),
  failures: request<[], SilentFailure[]>(),
  onProgress: event<PackProgress>(),
  /** The address at which a page finds a picture of a pack. */
  assetUrl: inPage((packId: string, path: string) => {
    const parts = [packId, ...path.split('/').filter((part) => part !== '')];
    return `vdkb://pack/${parts.map(encodeURIComponent).join('/')}`;
  }),
};
