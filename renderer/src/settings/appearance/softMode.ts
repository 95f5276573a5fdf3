/*
 * Switches soft mode through data-soft on the root element and keeps a local copy, from which
 * applyMirroredSoftMode can restore it at start.
 */
import { readLocal, writeLocal } from '../../lib/localCopy';

const SOFT_COPY = 'vdl.softMode';

export function applySoftMode(value: string | undefined): void {
  const soft = value === '1';
  // Off leaves the attribute present but empty, so style rules have to match the value 1.
  document.documentElement.dataset['soft'] = soft ? '1' : '';
  writeLocal(SOFT_COPY, soft ? '1' : null);
}

export function applyMirroredSoftMode(): void {
  if (readLocal(SOFT_COPY) === '1') document.documentElement.dataset['soft'] = '1';
}
