import { KB_BASE, packManifest } from '@vondrel/bridge';
import type { ApiEnv, PackMeta } from '@vondrel/bridge';
import { logError } from '../log/logger';
import { clientOnlyHeaders } from '../online/cloudFetch';
import { getApiBase } from '../online/environment';

const KB_MANIFEST_PATH = 'books/manifest.json';
const MANIFEST_MS = 10_000;

export interface PackManifest {
  packages: PackMeta[];
}

/**
 * With a local service, packs come from the beta address or, if there is none, from that service. One
 * on a port of its own, as in tests, has its own packs.
 */
export function contentBase(env: ApiEnv): string {
  if (env !== 'local') return KB_BASE[env];
  const isOnOwnPort = Boolean(process.env.VONDREL_SERVICE_PORT);
  return (!isOnOwnPort && KB_BASE.beta) || `${getApiBase()}/knowledge`;
}

/** The address of a file in a folder of the content source. */
export function contentUrl(env: ApiEnv, dir: string | undefined, path: string): string {
  const base = contentBase(env);
  if (!base) throw new Error('当前版本尚未接入在线内容，暂时无法下载');
  const folder = (dir ?? '').replace(/^\/+|\/+$/g, '');
  return [base, folder, path].filter((part) => part !== '').join('/');
}

export function packUrl(env: ApiEnv, { dir, fileName }: PackMeta): string {
  return contentUrl(env, dir, encodeURIComponent(fileName));
}

/** The content source gets no login. */
export const contentHeaders = clientOnlyHeaders;

export async function fetchManifest(env: ApiEnv): Promise<PackManifest> {
  let url = '';
  try {
    url = contentUrl(env, undefined, KB_MANIFEST_PATH);
    const reply = await fetch(url, {
      headers: { ...contentHeaders(), 'Cache-Control': 'no-cache' },
      signal: AbortSignal.timeout(MANIFEST_MS),
    });
    if (!reply.ok) throw new Error(`内容清单拉取失败（HTTP ${reply.status}）`);
    return manifestOf(await reply.json());
  } catch (error) {
    logError(`[kb] manifest 不可用 ${url}`, error);
    throw error;
  }
}

function manifestOf(sent: unknown): PackManifest {
  try {
    return packManifest(sent);
  } catch (cause) {
    throw new Error('内容清单格式错误', { cause });
  }
}
