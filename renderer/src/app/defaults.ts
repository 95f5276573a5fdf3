/*
 * Reads the user's chart preferences from raw settings and replaces missing or unknown values with
 * defaults, so callers get a usable style, dock and system.
 */
import type { PanKind, Settings } from '../settings/types';
import { paipanAllowsShushu } from '../settings/paipanList';
import type { DockKey, Shushu } from './types';

/**
 * Typed as `unknown` so that `includes` accepts any value, while `satisfies` still checks the
 * entries.
 */
const PAN_KINDS: readonly unknown[] = ['sihua', 'feixing', 'sanhe'] satisfies PanKind[];
const DOCK_KEYS: readonly unknown[] = [
  'none',
  'timeline',
  'notes',
  'study',
  'aichart',
  'help',
] satisfies DockKey[];

export const RIGHT_DOCK_KEY = 'mingpan.rightDock';

export const isPanKind = (value: unknown): value is PanKind => PAN_KINDS.includes(value);
const isDockKey = (value: unknown): value is DockKey => DOCK_KEYS.includes(value);

export function defaultPanType(settings: Settings): PanKind {
  const type = settings['mingpan.type'];
  return isPanKind(type) ? type : 'sihua';
}

export function rightDockOf(settings: Settings): DockKey {
  const key = settings[RIGHT_DOCK_KEY];
  return isDockKey(key) ? key : 'timeline';
}

/** The systems of a person's charts that the user works with; perhaps none. */
export function chosenShushu(settings: Settings): Shushu[] {
  // A missing or empty setting means both systems, `ziwei` first. The result is empty only if no
  // known name is listed or `nav.paipanList` excludes those that are.
  const charts = (settings['mingpan.charList'] || 'ziwei,eightChar').split(',');
  const chosen: Shushu[] = [];
  if (charts.includes('ziwei')) chosen.push('ziwei');
  if (charts.includes('eightChar')) chosen.push('char8');
  return chosen.filter((shushu) => paipanAllowsShushu(settings['nav.paipanList'], shushu));
}

/** The system in which a person is shown first. */
export const defaultShushu = (settings: Settings): Shushu => chosenShushu(settings)[0] ?? 'ziwei';
