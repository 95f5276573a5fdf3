import { existsSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { ShellApp } from '@vondrel/shell';

export interface FeedConfig {
  /** Ends with a slash. */
  base: string;
  publicKey: string;
}

/** Written when the application is packaged; a checkout may have one of its own. */
export function feedConfigFile({ packaged, paths }: Pick<ShellApp, 'packaged' | 'paths'>): string {
  return packaged
    ? join(paths.resources, 'app-update.yml')
    : join(dirname(paths.resources), 'dev-app-update.yml');
}

/** Undefined if the address or the key is missing. Without the key, updates can't be verified. */
export function readFeedConfig(file: string): FeedConfig | undefined {
  if (!existsSync(file)) return undefined;
  const lines = readFileSync(file, 'utf8').split(/\r?\n/);
  const [base, publicKey] = [valueOf(lines, 'url'), valueOf(lines, 'publicKey')];
  if (!URL.canParse(base) || !publicKey) return undefined;
  return { base: withSlash(base), publicKey };
}

export const withSlash = (base: string) => (base.endsWith('/') ? base : `${base}/`);

function valueOf(lines: string[], key: string): string {
  const line = lines.find((text) => text.trimStart().startsWith(`${key}:`)) ?? '';
  return line
    .slice(line.indexOf(':') + 1)
    .trim()
    .replace(/^["']|["']$/g, '')
    .trim();
}
