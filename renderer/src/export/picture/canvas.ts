export async function loadImage(dataUrl: string): Promise<HTMLImageElement> {
  const image = new Image();
  image.src = dataUrl;
  await image.decode().catch(() => {
    throw new Error('图片加载失败');
  });
  return image;
}

/** Draws a picture of this size and returns it as a PNG data address. */
export function drawPicture(
  width: number,
  height: number,
  draw: (pen: CanvasRenderingContext2D) => void,
): string {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  const pen = canvas.getContext('2d');
  if (!pen) throw new Error('无法创建画布');
  draw(pen);
  return canvas.toDataURL('image/png');
}
