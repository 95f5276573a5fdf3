import type { PanKind, Settings } from '../chart/types';
import { paipanAllowsShushu } from '../lib/paipanList';
import type { DockKey, Shushu } from './types';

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

/** The system in which a person is shown first. */
export function defaultShushu(settings: Settings): Shushu {
  const charts = (settings['mingpan.charList'] || 'ziwei,eightChar').split(',');
  const allowed = (shushu: Shushu) => paipanAllowsShushu(settings['nav.paipanList'], shushu);
  if (charts.includes('ziwei') && allowed('ziwei')) return 'ziwei';
  return charts.includes('eightChar') && allowed('char8') ? 'char8' : 'ziwei';
}
