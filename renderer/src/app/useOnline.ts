import { useState } from 'react';
import { needsLogin } from '../lib/serviceFailures';
import { type Loading, type LoadingOptions, useLoading } from '../ui/useLoading';
import { useApp } from './AppProvider';
import { useLoginOffer } from './useLoginOffer';

/**
 * Like `useLoading`, for the online service: loads again when a user signs in or out, and offers a
 * login if one is needed.
 */
export function useOnline<Value>(
  load: () => Promise<Value | undefined>,
  inputs: readonly unknown[],
  options: LoadingOptions = {},
): Loading<Value> {
  const uid = useApp((app) => app.user?.uid);
  const [isRefused, setRefused] = useState(false);
  const onFailure = (failure: unknown) => {
    setRefused(needsLogin(failure));
    options.onFailure?.(failure);
  };
  // oxlint-disable-next-line react/exhaustive-deps -- checked where this hook is called
  const loading = useLoading(load, [...inputs, uid], { ...options, onFailure });
  const onLogin = useLoginOffer(isRefused && loading.error !== '', loading.retry);
  return { ...loading, onLogin };
}
