import { useEffect, useReducer } from 'react';
import { NO_UPDATE, reduceUpdate } from './updateState';

/** The state of the update dialog, which follows the updater's events. */
export function useUpdate() {
  const [update, act] = useReducer(reduceUpdate, NO_UPDATE);
  useEffect(() => desk.updater.onEvent(act), []);
  return [update, act] as const;
}

export type ActOnUpdate = ReturnType<typeof useUpdate>[1];
