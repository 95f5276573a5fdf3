import type { AiProvider } from '@vondrel/bridge';
import { changeAgreed, readAgreed } from '../../agreed/agreed';
import { hasKey, noteStoredKey } from './keys';
import { normalizeBaseUrl } from './normalize';
import { PROVIDER_TEMPLATES } from './presets';

type Place = Pick<AiProvider, 'id' | 'baseUrl'>;

/**
 * Whether the user wants questions to this provider, and its key, to go to its address. The whole
 * address counts: on the same host, another path may belong to somebody else.
 */
export const isAgreed = (provider: Place): boolean => isKnown(provider) || isPresetInUse(provider);

const isKnown = ({ id, baseUrl }: Place): boolean =>
  readAgreed().providers.some((one) => one.id === id && one.baseUrl === baseUrl);

/**
 * The vendor's own address needs no question if the user has a key for it. Without a key, a strange
 * archive could send questions to a vendor that the user has never chosen.
 */
function isPresetInUse({ id, baseUrl }: Place): boolean {
  const preset = PROVIDER_TEMPLATES.find(
    (one) => one.baseUrl === baseUrl && (id === one.id || id.startsWith(`${one.id}-`)),
  );
  return preset !== undefined && (!preset.requiresKey || hasKey(id));
}

export function agree(id: string, address: string): void {
  const place = { id, baseUrl: normalizeBaseUrl(address) };
  noteStoredKey(id);
  if (!isKnown(place)) changeAgreed({ providers: [...readAgreed().providers, place] });
}
