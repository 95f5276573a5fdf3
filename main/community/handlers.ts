import { operations, service } from '@vondrel/bridge';
import type { ConsultDraft } from '@vondrel/bridge';
import type { Shell } from '@vondrel/shell';
import type { HandlersOf } from '../lib/handlersOf';
import { assertActing } from '../online/account';
import { onlineHandlers } from '../online/handlers';
import { readLocalUser } from '../online/localUser';
import { request } from '../online/request';
import { assertPictureName, encodePicture, upload } from '../online/upload';

const LARGEST = 5 * 1024 * 1024;

export function communityHandlers(shell: Pick<Shell, 'images'>): HandlersOf<'community'> {
  return {
    ...onlineHandlers('community'),
    uploadImage: (fileName, bytes) => uploadConsultImage(shell, fileName, bytes),
    saveDraft,
  };
}

async function uploadConsultImage(
  { images }: Pick<Shell, 'images'>,
  fileName: string,
  bytes: Uint8Array,
): Promise<string> {
  const user = await readLocalUser();
  if (!user) throw new Error('未登录，请先登录');
  assertActing(user);
  const extension = fileName.slice(fileName.lastIndexOf('.') + 1).toLowerCase();
  assertPictureName(extension);
  if (!bytes?.length) throw new Error('图片内容为空，请重试');
  const image = await images.fromBytes(bytes);
  if (image.empty) throw new Error('无法读取这张图片，请换一张');
  const file = await encodePicture(image, {
    name: 'consult',
    longest: 1280,
    jpegQuality: 80,
    asPng: extension === 'png',
  });
  if (file.bytes.length > LARGEST) throw new Error('图片压缩后仍超过 5MB，请换一张小图');
  const { url } = await upload(service.community.uploadImage, file, {
    token: user.token,
    failed: '图片上传失败',
  });
  if (!url) throw new Error('图片上传失败：服务端未返回地址');
  return url;
}

async function saveDraft(draft: ConsultDraft) {
  return request(operations.community.saveDraft, await withDates(draft));
}

/** The page sends the birth in one calendar, and the service expects it in both. */
async function withDates(draft: ConsultDraft): Promise<ConsultDraft> {
  if (!draft.fateInfo?._bornDate) return draft;
  const { _bornDate, _dateType, _monthType, ...fateInfo } = draft.fateInfo;
  // The calendar is large, so it isn't loaded when the application starts.
  const { computeFateDates } = await import('../sync/fateDates');
  const dates = computeFateDates(_bornDate, _dateType || 'EN', _monthType || 'NORMAL');
  return { ...draft, fateInfo: { ...fateInfo, ...dates } };
}
