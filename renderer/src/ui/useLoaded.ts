import type { ArchiveSubject } from '@vondrel/bridge';
import { useLoading } from './useLoading';

/**
 * The result of `load`; undefined until it arrives. For what is read once, and again when one of
 * these subjects has changed in the archive. `load` handles its own failures. If it depends on
 * something else, or if the page shows failures, use `useLoading`.
 */
export const useLoaded = <Value>(
  load: () => Promise<Value>,
  subjects?: readonly ArchiveSubject[],
): Value | undefined =>
  // oxlint-disable-next-line react/exhaustive-deps -- nothing but the subjects starts it again
  useLoading(load, [], { subjects }).value;
