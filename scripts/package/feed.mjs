import { createHash, createPrivateKey, createPublicKey, sign } from 'node:crypto';
import { existsSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { root } from '../lib/root.mjs';

export const system = `${process.platform}-${process.arch}`;

/** Where this build will look for updates, and the key that signs them; missing while none is set. */
export function signingKey({ url, publicKey }) {
  if (!url) return undefined;
  const file = process.env.VONDREL_UPDATE_KEY;
  if (!file || !existsSync(file))
    throw new Error(
      'A release must be signed: name the file of the private key in VONDREL_UPDATE_KEY.',
    );
  const place = path.relative(root, path.resolve(file));
  // Between two drives there is no relative path, and `place` is absolute.
  if (!place.startsWith('..') && !path.isAbsolute(place))
    throw new Error('The private key must not lie in the checkout.');
  const key = createPrivateKey(readFileSync(file));
  const own = createPublicKey(key).export({ format: 'der', type: 'spki' }).toString('base64');
  if (own !== publicKey)
    throw new Error(
      `The private key does not fit bridge/src/updateFeed.json; its public key is ${own}`,
    );
  return key;
}

/** The text that announces an archive; the signature covers all the rest. */
export function feedOf({ version, notes, archive, key }) {
  const content = readFileSync(archive);
  const sha256 = createHash('sha256').update(content).digest('hex');
  const files = [{ url: path.basename(archive), size: content.length, sha256 }];
  const release = { system, version, notes, files };
  const signature = sign(null, Buffer.from(JSON.stringify(release)), key).toString('base64');
  return `${JSON.stringify({ ...release, signature }, null, 2)}\n`;
}
