import type { ShellSchemes } from '@vondrel/shell';

export const KB_ASSET_SCHEME = 'vdkb';

/** Lets pages show pictures of installed packs, by the addresses that `assetUrl` makes. */
export function registerKbAssetScheme(schemes: Pick<ShellSchemes, 'register'>): void {
  schemes.register(KB_ASSET_SCHEME);
}
