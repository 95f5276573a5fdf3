import type { PackContent } from './content';

/**
 * The file type of a pack with its pictures in one file. Every length in it is an unsigned 32-bit
 * number, little-endian.
 */
export const CONTAINER_MAGIC = 'VDKP';
const CONTAINER_VERSION = 1;
/** Magic, version and the length of the content. */
const HEAD = 9;

export interface PackAsset {
  /** Inside the pack's folder. */
  rel: string;
  data: Uint8Array;
}

export interface PackContainer {
  json: PackContent;
  assets: PackAsset[];
}

/** Returns the path with plain slashes; throws if it contains `..`. */
export function assertSafeRelPath(path: string | null | undefined): string {
  const parts = String(path ?? '')
    .replaceAll('\\', '/')
    .split('/')
    .filter((part) => part !== '' && part !== '.');
  if (parts.includes('..')) throw new Error(`非法资源路径: ${path}`);
  return parts.join('/');
}

/** Throws at the first fault, so that a container is read completely or not at all. */
export function parsePackContainer(bytes: Uint8Array): PackContainer {
  const view = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  if (view.length < HEAD || view.toString('latin1', 0, 4) !== CONTAINER_MAGIC)
    throw new Error('内容包格式错误：文件头不符');
  const version = view.readUInt8(4);
  if (version !== CONTAINER_VERSION) throw new Error(`内容包格式错误：不支持的版本 ${version}`);

  let at = HEAD - 4;
  const take = (length: number, what: string): Buffer => {
    if (at + length > view.length) throw new Error(`内容包格式错误：${what}不完整`);
    at += length;
    return view.subarray(at - length, at);
  };
  const number = (what: string) => take(4, what).readUInt32LE();

  const json = JSON.parse(take(number('正文'), '正文').toString('utf8')) as PackContent;
  const count = number('资源数');
  const assets: PackAsset[] = [];
  while (assets.length < count) {
    const path = take(number('资源头'), '资源路径').toString('utf8');
    const data = take(number('资源路径'), '资源内容');
    assets.push({ rel: assertSafeRelPath(path), data });
  }
  const rest = view.length - at;
  if (rest > 0) throw new Error(`内容包格式错误：末尾多出 ${rest} 字节`);
  return { json, assets };
}
