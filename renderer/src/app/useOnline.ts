import { type Loading, type LoadingOptions, useLoading } from '../ui/useLoading';
import { useApp } from './AppProvider';

/** Like `useLoading`, for the online service: loads again when a user signs in or out. */
export function useOnline<Value>(
  load: () => Promise<Value | undefined>,
  inputs: readonly unknown[],
  options?: LoadingOptions,
): Loading<Value> {
  const uid = useApp((app) => app.user?.uid);
  // oxlint-disable-next-line react/exhaustive-deps -- checked where this hook is called
  return useLoading(load, [...inputs, uid], options);
}
