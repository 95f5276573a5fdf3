import { createHmac } from 'node:crypto';
import type { ArchivePermissions } from '@vondrel/bridge';
import { isDbReady } from '../db/connection';
import { getAllSettings, getSetting, setSettings } from '../db/dao/settings';
import { deviceId } from '../track/deviceId';
import { routeOf } from './route';

/** Whoever can change these decides where questions and notes go. */
const ROUTE = ['ai.channel', 'byok.channel', 'ai.providers', 'ai.default.providerId'];
const CONSENTS = ['note.sync.consent', 'ai.noteRef.consent'];
/** What was in force when this computer last used the file. */
const AGREED = 'permissions.agreed';

const NONE = { 'ai.channel': 'official', 'note.sync.consent': '0', 'ai.noteRef.consent': '0' };

/** What the file that was chosen last would bring along, until the user has decided. */
let heldBack: Record<string, string> = {};

/** Only this computer can make it, and only for these very settings. */
function seal(): string {
  const settings = getAllSettings();
  const granted = [...ROUTE, ...CONSENTS].map((key) => settings[key] ?? null);
  return createHmac('sha256', deviceId()).update(JSON.stringify(granted)).digest('hex');
}

/** Before another file is opened: on its return the present one need not be asked about. */
export function sealPermissions(): void {
  try {
    if (isDbReady()) setSettings({ [AGREED]: seal() });
  } catch (error) {
    // Its drive may be gone, and then the question comes once more.
    console.warn('[db] 离开的库未能记下授权：', error);
  }
}

/**
 * A file from somebody else may name a provider of theirs, and a consent that its new user never
 * gave. Neither counts until `allowPermissions`. Answers what was held back.
 */
export function holdBackPermissions(): ArchivePermissions | undefined {
  heldBack = {};
  if (getSetting(AGREED) === seal()) return undefined;
  const { channel, providerName = '', baseUrl = '' } = routeOf();
  const consents = CONSENTS.filter((key) => getSetting(key) === '1');
  if (channel === 'official' && consents.length === 0) return undefined;
  for (const key of Object.keys(NONE)) heldBack[key] = getSetting(key) ?? '';
  heldBack['ai.channel'] = channel;
  setSettings(NONE);
  return {
    ...(channel === 'byok' && { provider: { name: providerName, baseUrl } }),
    syncsNotes: consents.includes('note.sync.consent'),
    sendsNotes: consents.includes('ai.noteRef.consent'),
  };
}

export function allowPermissions(): void {
  setSettings(heldBack);
  heldBack = {};
}
