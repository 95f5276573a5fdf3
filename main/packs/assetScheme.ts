/*
 * Answers requests under the pack asset scheme. The address names a pack and a path in it: the
 * file comes from the installed pack's folder if it is there, otherwise from its remote address.
 * An error thrown on the way is logged and becomes a 500 answer in plain text.
 */
import { readFile } from 'node:fs/promises';
import { extname } from 'node:path';
import type { SchemeAnswer, ShellSchemes } from '@vondrel/shell';
import { logError } from '../log/logger';
import { currentApiEnv } from '../online/environment';
import { packAssetPath, packAssetRemoteUrl } from './assets';
import { KB_ASSET_SCHEME } from './registerAssetScheme';
import { contentBase, contentHeaders } from './source';

const PATIENCE_MS = 30_000;

/** Without its content type an SVG picture stays blank. */
const TYPES: Record<string, string> = {
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.webp': 'image/webp',
  '.gif': 'image/gif',
  '.avif': 'image/avif',
  '.json': 'application/json',
};

/**
 * Serves the files of installed packs; what isn't on this computer comes from the content source.
 */
export function handleKbAssetProtocol(schemes: Pick<ShellSchemes, 'handle'>): void {
  schemes.handle(KB_ASSET_SCHEME, async (url) => {
    try {
      return await answer(url);
    } catch (error) {
      logError('[kbasset] 资源读取失败', error);
      return inWords(500, 'error');
    }
  });
}

async function answer(url: string): Promise<SchemeAnswer> {
  // The path is split before it is decoded, so an encoded slash doesn't separate the pack's id
  // from the rest: `/a/img%2Fb.png` gives `a` and `img/b.png`.
  const parts = new URL(url).pathname.split('/').filter((part) => part !== '');
  const [packId, ...rest] = parts.map(decodeURIComponent);
  const path = rest.join('/');
  if (!packId || !path) return inWords(400, 'bad request');

  const file = packAssetPath(packId, path);
  if (file) {
    return { status: 200, contentType: typeOf(file), body: await readFile(file) };
  }
  const remote = packAssetRemoteUrl(packId, path);
  if (remote && mayFetch(remote)) return fetchRemote(remote);
  console.warn('[kbasset] 资源不存在:', packId, path, file, remote);
  return inWords(404, 'not found');
}

const typeOf = (path: string) => TYPES[extname(path).toLowerCase()] ?? 'application/octet-stream';

/**
 * The slash after the base keeps out a longer host or folder name that merely begins with the same
 * characters.
 */
const isOfSource = (url: string) => url.startsWith(`${contentBase(currentApiEnv())}/`);

/** Files on other servers are fetched only over https. */
const mayFetch = (url: string) => isOfSource(url) || url.toLowerCase().startsWith('https:');

async function fetchRemote(url: string): Promise<SchemeAnswer> {
  // The content headers go to the content source only. Other servers may not redirect, because
  // `mayFetch` has checked just the first address.
  const own = isOfSource(url);
  const reply = await fetch(url, {
    headers: own ? contentHeaders() : {},
    redirect: own ? 'follow' : 'error',
    signal: AbortSignal.timeout(PATIENCE_MS),
  });
  const contentType = reply.headers.get('content-type') ?? typeOf(new URL(url).pathname);
  // The remote status is passed on, so a 404 there stays a 404 here.
  return { status: reply.status, contentType, body: new Uint8Array(await reply.arrayBuffer()) };
}

function inWords(status: number, text: string): SchemeAnswer {
  return { status, contentType: 'text/plain', body: Buffer.from(text) };
}
