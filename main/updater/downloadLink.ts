import { isWebAddress } from '@vondrel/bridge';
import type { ReleaseFile } from './feed';
import { withSlash } from './feedConfig';

/** What a user can install by hand, best first. */
const PREFERRED_EXT: Partial<Record<NodeJS.Platform, string[]>> = {
  darwin: ['.dmg', '.pkg', '.zip'],
  win32: ['.exe', '.msi', '.zip'],
};
const OTHER_EXT = ['.exe', '.dmg', '.zip'];

export function pickManualDownloadUrl(
  files: Pick<ReleaseFile, 'url'>[],
  base: string | undefined,
  platform = process.platform,
): string | undefined {
  const urls = files.map(({ url }) => url.trim()).filter((url) => url !== '');
  const preferred = (PREFERRED_EXT[platform] ?? OTHER_EXT)
    .map((ending) => urls.find((url) => url.toLowerCase().endsWith(ending)))
    .map((url) => resolveFileUrl(url, base));
  return preferred.find((url) => url !== undefined) ?? resolveFileUrl(urls[0], base);
}

export function resolveFileUrl(url = '', base?: string): string | undefined {
  const name = url.trim();
  if (isWebAddress(name)) return name;
  if (!name || !base || !URL.canParse(name, withSlash(base))) return undefined;
  return new URL(name, withSlash(base)).href;
}
