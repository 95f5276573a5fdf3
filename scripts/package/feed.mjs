import { createHash, createPrivateKey, createPublicKey, sign } from 'node:crypto';
import { existsSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { root } from '../lib/root.mjs';

export const system = `${process.platform}-${process.arch}`;

/**
 * The private key that signs the release, checked against the public key in the build. Undefined if
 * the build has no address for updates.
 */
export function signingKey({ url, publicKey }) {
  if (!url) return undefined;
  const file = process.env.VONDREL_UPDATE_KEY;
  if (!file || !existsSync(file))
    throw new Error(
      'A release must be signed: set VONDREL_UPDATE_KEY to the path of the private key.',
    );
  const place = path.relative(root, path.resolve(file));
  // If the key is on another drive, there is no relative path and `place` is absolute.
  if (!place.startsWith('..') && !path.isAbsolute(place))
    throw new Error('The private key must not lie in the checkout.');
  const key = createPrivateKey(readFileSync(file));
  const own = createPublicKey(key).export({ format: 'der', type: 'spki' }).toString('base64');
  if (own !== publicKey)
    throw new Error(
      `The private key does not match the public key in bridge/src/updateFeed.json. Its own public key is ${own}`,
    );
  return key;
}

/**
 * The content of the feed file that announces an archive. The signature covers all other fields.
 */
export function feedOf({ version, notes, archive, key }) {
  const content = readFileSync(archive);
  const sha256 = createHash('sha256').update(content).digest('hex');
  const files = [{ url: path.basename(archive), size: content.length, sha256 }];
  const release = { system, version, notes, files };
  const signature = sign(null, Buffer.from(JSON.stringify(release)), key).toString('base64');
  return `${JSON.stringify({ ...release, signature }, null, 2)}\n`;
}
