import { useEffect } from 'react';
import { useActions, useApp, useReadApp } from '../app';
import { reportError } from '../lib/reportError';
import { useArchiveChange } from '../lib/useArchiveChange';
import { type ArchiveAccess, birthRules, restateBirths } from './restateBirths';

/** What is left over from the last time waits until the window has nothing else to do. */
const PATIENCE_MS = 4000;

/** One after the other: the rule that was chosen last has the last word. */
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
 * Keeps what the lists of the archive say of births in step with persons and rules. The main window
 * does it for all of them.
 */
export function useRestatedBirths(): void {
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
}
