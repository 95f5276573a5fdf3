import { PICTURE_DENSITY } from '@vondrel/bridge';
import type {
  CapturedImage,
  CaptureRequest,
  OkResult,
  PageRect,
  PictureRect,
  SaveResult,
} from '@vondrel/bridge';
import type { Sender, Shell } from '@vondrel/shell';
import { writeChosen } from '../lib/writeChosen';
import { asShown } from '../windows/shownBoxes';
import {
  CAPTURE_SAVE_DATA_FALLBACK,
  CAPTURE_SAVE_FALLBACK,
  buildCaptureFileName,
} from './fileName';
import { pictureWithLink } from './pictureWithLink';

const PNG = [{ name: 'PNG 图片', extensions: ['png'] }];
const NO_WINDOW = { ok: false, error: '窗口不可用' } as const;
const EMPTY_CAPTURE = { ok: false, error: '截图内容为空' } as const;
const INVALID_IMAGE = { ok: false, error: '图片数据无效' } as const;

export function captureHandlers(
  { dialogs, clipboard, images }: Pick<Shell, 'dialogs' | 'clipboard' | 'images'>,
  siteLink: string,
) {
  async function saveAs(
    window: Sender['window'],
    title: string,
    defaultPath: string,
    toBytes: () => Promise<Uint8Array> | Uint8Array,
  ): Promise<SaveResult> {
    const filePath = await dialogs.saveFile({
      title,
      defaultPath: asShown(defaultPath),
      filters: PNG,
      window,
    });
    if (!filePath) return { canceled: true };
    await writeChosen(filePath, await toBytes());
    return { ok: true, filePath };
  }

  return {
    save: {
      fromPage: async (
        { window }: Pick<Sender, 'window'>,
        request: CaptureRequest,
      ): Promise<SaveResult> => {
        if (!window) return NO_WINDOW;
        const cropped = Boolean(request.crop);
        const image = await window.capture(rectToCapture(request), PICTURE_DENSITY);
        if (image.empty) return EMPTY_CAPTURE;
        return saveAs(
          window,
          cropped ? '保存裁剪截图' : '保存命盘截图',
          buildCaptureFileName(request.namePrefix, CAPTURE_SAVE_FALLBACK, cropped),
          () => image.toPng(),
        );
      },
    },
    capture: {
      fromPage: async (
        { window }: Pick<Sender, 'window'>,
        { density = PICTURE_DENSITY, ...rect }: PictureRect,
      ): Promise<OkResult<CapturedImage>> => {
        if (!window) return NO_WINDOW;
        const image = await window.capture(rectToCapture(rect), density);
        if (image.empty) return EMPTY_CAPTURE;
        const { width, height } = image;
        return { ok: true, dataUrl: await image.toDataUrl(), width, height };
      },
    },
    saveData: {
      fromPage: async (
        { window }: Pick<Sender, 'window'>,
        dataUrl: string,
        namePrefix?: string,
      ): Promise<SaveResult> => {
        if (!window) return NO_WINDOW;
        const image = await images.fromDataUrl(dataUrl);
        if (image.empty) return INVALID_IMAGE;
        return saveAs(
          window,
          '保存命盘截图',
          buildCaptureFileName(namePrefix, CAPTURE_SAVE_DATA_FALLBACK, false),
          () => image.toPng(),
        );
      },
    },
    copyImage: async ({
      dataUrl,
      website,
    }: {
      dataUrl: string;
      website?: string;
    }): Promise<OkResult> => {
      const image = await images.fromDataUrl(dataUrl);
      if (image.empty) return INVALID_IMAGE;
      const link = website || siteLink;
      await clipboard.write({ image, text: link, html: pictureWithLink(dataUrl, link) });
      return { ok: true };
    },
    saveImage: {
      fromPage: async (
        { window }: Pick<Sender, 'window'>,
        { dataUrl, defaultName }: { dataUrl: string; defaultName?: string },
      ): Promise<SaveResult> => {
        if (!window) return NO_WINDOW;
        if (!dataUrl) return { ok: false, error: '图片数据为空' };
        const base64 = dataUrl.replace(/^data:image\/[^;,]+;base64,/, '');
        return saveAs(window, '保存图片', defaultName || `image_${Date.now()}.png`, () =>
          Buffer.from(base64, 'base64'),
        );
      },
    },
  };
}

/** Adds the crop's offset before rounding; rounding both first could be off by a pixel. */
function rectToCapture({ x, y, width, height, crop }: CaptureRequest): PageRect {
  const rect = crop
    ? { x: x + crop.x, y: y + crop.y, width: crop.width, height: crop.height }
    : { x, y, width, height };
  return {
    x: Math.round(rect.x),
    y: Math.round(rect.y),
    width: Math.round(rect.width),
    height: Math.round(rect.height),
  };
}
