import { createPublicKey, verify } from 'node:crypto';
import { isVersion } from './versions';

export interface ReleaseFile {
  /** A whole address, or relative to the feed. */
  url: string;
  size: number;
  sha256: string;
}

export interface Release {
  version: string;
  notes: string;
  files: ReleaseFile[];
}

/** Compiled parts differ, so each system and processor has a feed of its own. */
const SYSTEM = `${process.platform}-${process.arch}`;

const FEED_MS = 15_000;

export async function fetchRelease(base: string, publicKey: string): Promise<Release> {
  const reply = await fetch(new URL(`${SYSTEM}.json`, base), {
    headers: { 'Cache-Control': 'no-cache' },
    signal: AbortSignal.timeout(FEED_MS),
  });
  if (!reply.ok) throw new Error(`HTTP ${reply.status}`);
  return readFeed(await reply.text(), publicKey);
}

/** Throws unless the feed has our signature and is for this system. */
function readFeed(text: string, publicKey: string): Release {
  const { signature, ...signed } = Object(parse(text)) as Record<string, unknown>;
  const key = createPublicKey({
    key: Buffer.from(publicKey, 'base64'),
    format: 'der',
    type: 'spki',
  });
  const bytes = Buffer.from(JSON.stringify(signed));
  if (!verify(null, bytes, key, Buffer.from(String(signature), 'base64')))
    throw new Error('更新信息的签名不符，没有采用');
  const { system, ...release } = signed as unknown as Release & { system: string };
  if (system !== SYSTEM || !isVersion(release.version))
    throw new Error('更新信息不是给这个系统的，没有采用');
  return release;
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    throw new Error('更新信息无法读取');
  }
}
