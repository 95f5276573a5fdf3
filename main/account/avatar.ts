/*
 * Lets the user pick a picture, returns a preview as a data URL, and later uploads a reduced copy
 * as the avatar. The two steps are joined by a set of chosen paths, so choosing must come before
 * uploading.
 */
import { readFile } from 'node:fs/promises';
import { extname } from 'node:path';
import { service } from '@vondrel/bridge';
import type { ChosenAvatar, LocalUser } from '@vondrel/bridge';
import type { Shell, ShellWindow } from '@vondrel/shell';
import { assertPictureName, encodePicture, upload } from '../online/upload';
import { updateUser } from './signIn';

/**
 * In bytes, 2,097,152; a file of exactly this size is still accepted.
 */
const LARGEST = 2 * 1024 * 1024;
/**
 * Extensions not listed here, such as jpg and jpeg, fall back to image/jpeg.
 */
const TYPES: Record<string, string> = { png: 'image/png', webp: 'image/webp' };

/** Only these files are uploaded: a page must not name others. */
const chosen = new Set<string>();

const extensionOf = (path: string) => extname(path).slice(1).toLowerCase();

export async function chooseAvatar(
  { dialogs }: Pick<Shell, 'dialogs'>,
  window: ShellWindow | undefined,
): Promise<ChosenAvatar> {
  const path = await dialogs.openFile({
    title: '选择头像图片',
    filters: [{ name: '图片', extensions: ['jpg', 'jpeg', 'png', 'webp'] }],
    window,
  });
  if (!path) return { canceled: true };
  const bytes = await readFile(path);
  if (bytes.length > LARGEST) {
    return { canceled: false, error: '图片超过 2MB，请选择小于 2MB 的图片' };
  }
  // Added only after the size check, and kept after an upload, so a failed one can be tried again
  // without choosing anew.
  chosen.add(path);
  const type = TYPES[extensionOf(path)] ?? 'image/jpeg';
  return { canceled: false, path, preview: `data:${type};base64,${bytes.toString('base64')}` };
}

export function uploadAvatar({ images }: Pick<Shell, 'images'>, path: string): Promise<LocalUser> {
  return updateUser(async ({ token }) => {
    if (!chosen.has(path)) throw new Error('请先选择图片');
    const extension = extensionOf(path) || 'jpg';
    assertPictureName(extension);
    // A failed read becomes an empty image, so the user gets the message below and not a file
    // system error.
    const image = await images.fromBytes(await readFile(path).catch(() => new Uint8Array()));
    if (image.empty) throw new Error('无法读取图片文件，请换一张图片');
    const file = await encodePicture(image, {
      name: 'avatar',
      longest: 512,
      jpegQuality: 90,
      asPng: extension === 'png',
    });
    // Checked again because the size after encoding can differ from that of the chosen file.
    if (file.bytes.length > LARGEST) throw new Error('图片压缩后仍超过 2MB，请换一张小图');
    return upload(service.account.uploadAvatar, file, { token, failed: '上传失败' });
  });
}
