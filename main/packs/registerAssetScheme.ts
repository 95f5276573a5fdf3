import type { ShellSchemes } from '@vondrel/shell';

export const KB_ASSET_SCHEME = 'vdkb';

/** Pages can then show what installed packs bring along, by addresses that `assetUrl` makes. */
export function registerKbAssetScheme(schemes: Pick<ShellSchemes, 'register'>): void {
  schemes.register(KB_ASSET_SCHEME);
}
