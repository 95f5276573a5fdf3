import type { FormFile, ServiceCall } from '@vondrel/bridge';
import type { ShellImage } from '@vondrel/shell';
import { ask } from './ask';
import { apiUrl, clientOnlyHeaders, pathOf } from './cloudFetch';
import { withPresentLogin } from './presentLogin';

const PICTURES = ['jpg', 'jpeg', 'png', 'webp'];

export function assertPictureName(extension: string): void {
  if (!PICTURES.includes(extension)) throw new Error('仅支持 jpg / png / webp 图片');
}

export interface Encoding {
  /** The file name without its extension. */
  name: string;
  /** Pixels of the longer side; larger pictures are scaled down. */
  longest: number;
  jpegQuality: number;
  asPng: boolean;
}

/** Scales a picture down and encodes it: as PNG, which keeps transparency, or as JPEG. */
export async function encodePicture(
  image: ShellImage,
  { name, longest, jpegQuality, asPng }: Encoding,
): Promise<FormFile['file']> {
  const scale = Math.min(1, longest / Math.max(image.width, image.height));
  const side = (length: number) => Math.max(1, Math.round(length * scale));
  const fitted =
    scale < 1
      ? await image.resize({ width: side(image.width), height: side(image.height) })
      : image;
  return asPng
    ? { name: `${name}.png`, type: 'image/png', bytes: await fitted.toPng() }
    : { name: `${name}.jpg`, type: 'image/jpeg', bytes: await fitted.toJpeg(jpegQuality) };
}

/**
 * Sends a form with one part named "file". `failed` begins the error message if the service gives
 * none.
 */
export async function upload<Reply>(
  call: ServiceCall<FormFile, Reply>,
  { name, type, bytes }: FormFile['file'],
  { token, failed }: { token: string; failed: string },
): Promise<Reply> {
  const form = new FormData();
  form.append('file', new Blob([bytes as Uint8Array<ArrayBuffer>], { type }), name);
  return withPresentLogin(token, (present) => {
    const headers = { ...clientOnlyHeaders(), 'X-Login-Token': present };
    return ask(
      apiUrl(call),
      { method: 'POST', headers, body: form },
      {
        reply: call.reply,
        failed,
        log: ({ code, msg }) =>
          console.info(`[cloud] POST ${pathOf(call.route, undefined)} code= ${code} msg= ${msg}`),
      },
    );
  });
}
