import { useEffect } from 'react';
import { useActions, useApp, useReadApp } from '../app';
import { reportError } from '../lib/reportError';
import { useArchiveChange } from '../lib/useArchiveChange';
import { type ArchiveAccess, birthRules, restateBirths } from './restateBirths';

/** The update starts when the window is idle, but at the latest after this time. */
const PATIENCE_MS = 4000;

/** Updates run one after another, so that the latest rules win. */
let work = Promise.resolve();
let isWaiting = false;

function restateSoon(access: ArchiveAccess): void {
  if (isWaiting) return;
  isWaiting = true;
  work = work
    .then(() => {
      isWaiting = false;
      return restateBirths(access);
    })
    .catch((error: unknown) => reportError('八字和命宫未能更新到档案', error));
}

/**
 * Updates the values that the lists of the archive show when persons or rules change. Only the main
 * window does this. It renders nothing, and is a component so that its code can be loaded later.
 */
export function BirthUpdates(): null {
  const isReady = useApp((app) => app.settingsReady);
  const rules = useApp((app) => birthRules(app.settings));
  const read = useReadApp();
  const { setSettingValue } = useActions();
  useEffect(() => {
    if (!isReady) return;
    const restate = () => restateSoon({ read, setSettingValue });
    const waiting = requestIdleCallback(restate, { timeout: PATIENCE_MS });
    return () => cancelIdleCallback(waiting);
  }, [isReady, rules, read, setSettingValue]);
  useArchiveChange(['persons'], () => {
    if (isReady) restateSoon({ read, setSettingValue });
  });
  return null;
}
