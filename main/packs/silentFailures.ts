import type { SilentFailure } from '@vondrel/bridge';

/** Failed automatic updates since the start, in the order in which packs first failed. */
const failures = new Map<string, SilentFailure>();

export const getSilentFailures = (): SilentFailure[] => [...failures.values()];
export const silentFailureOf = (packId: string) => failures.get(packId);
export const noteSilentFailure = (failure: SilentFailure) => failures.set(failure.packId, failure);
export const forgetSilentFailure = (packId: string) => failures.delete(packId);
