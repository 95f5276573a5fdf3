const isWebp = ({ type, name }: File) => type === 'image/webp' || /\.webp$/i.test(name);

export const isPicture = ({ type, name }: File): boolean =>
  /^image\/(jpeg|jpg|png|webp)$/.test(type) || /\.(jpe?g|png|webp)$/i.test(name);

/** Reads a picture. WebP is converted, because the main process can't read it. */
export async function readPicture(file: File): Promise<{ name: string; bytes: Uint8Array }> {
  if (isWebp(file)) return webpToJpeg(file);
  return { name: file.name, bytes: new Uint8Array(await file.arrayBuffer()) };
}

async function webpToJpeg(file: File): Promise<{ name: string; bytes: Uint8Array }> {
  const canvas = await draw(file, Infinity);
  const encoded = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', 0.9));
  if (!encoded) throw new Error('这张 WebP 转码失败，请换 jpg / png 再试');
  return {
    name: `${file.name.replace(/\.webp$/i, '')}.jpg`,
    bytes: new Uint8Array(await encoded.arrayBuffer()),
  };
}

/** Twice the height of a picture in the form, for sharp displays. */
const SMALL = 240;

/** A copy for the form, as a data address; empty if the browser can't read the picture. */
export const smallPicture = (file: File): Promise<string> =>
  draw(file, SMALL).then(
    (canvas) => canvas.toDataURL('image/jpeg', 0.8),
    () => '',
  );

/** Draws the picture with at most this height. */
async function draw(file: File, highest: number): Promise<HTMLCanvasElement> {
  const bitmap = await createImageBitmap(file);
  const scale = Math.min(1, highest / bitmap.height);
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(bitmap.width * scale));
  canvas.height = Math.max(1, Math.round(bitmap.height * scale));
  const context = canvas.getContext('2d');
  if (context) {
    // JPEG has no transparency, so transparent areas would turn black.
    context.fillStyle = '#fff';
    context.fillRect(0, 0, canvas.width, canvas.height);
    context.drawImage(bitmap, 0, 0, canvas.width, canvas.height);
  }
  bitmap.close();
  return canvas;
}
