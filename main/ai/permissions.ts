import { createHmac } from 'node:crypto';
import type { ArchivePermissions } from '@vondrel/bridge';
import { isDbReady } from '../db/connection';
import { getSetting, setSettings } from '../db/dao/settings';
import { deviceId } from '../track/deviceId';
import { routeOf } from './route';

/** These settings decide where questions and notes are sent. */
const ROUTE = ['ai.channel', 'byok.channel', 'ai.providers', 'ai.default.providerId'];
const CONSENTS = ['note.sync.consent', 'ai.noteRef.consent'];
/** Holds the `seal` from when this computer last used the file. */
const AGREED = 'permissions.agreed';

const NONE = { 'ai.channel': 'official', 'note.sync.consent': '0', 'ai.noteRef.consent': '0' };

/** The chosen file's own values of the settings that are off until the user decides. */
let heldBack: Record<string, string> = {};

/** Signs the present settings with the device id, so only this computer can make the same seal. */
function seal(): string {
  const granted = [...ROUTE, ...CONSENTS].map((key) => getSetting(key));
  return createHmac('sha256', deviceId()).update(JSON.stringify(granted)).digest('hex');
}

/** Runs before another file is opened, so that the user isn't asked again on return to this one. */
export function sealPermissions(): void {
  heldBack = {};
  try {
    if (isDbReady()) setSettings({ [AGREED]: seal() });
  } catch (error) {
    // The file's drive may be gone; then the user is asked again.
    console.warn('[db] 离开的库未能记下授权：', error);
  }
}

/**
 * A file from somebody else may contain their AI provider and consents that the new user never
 * gave. Turns these off until `allowPermissions`, and returns what was turned off.
 */
export function holdBackPermissions(): ArchivePermissions | undefined {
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
