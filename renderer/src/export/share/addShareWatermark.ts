/*
 * Redraws a picture on a taller canvas with a white footer below it: one line for the address, and
 * another above that if there is a caption. Font sizes are fractions of the line height, which
 * grows with the picture.
 */
import { PICTURE_DENSITY } from '@vondrel/bridge';
import { drawPicture, loadImage } from '../picture/canvas';

const LEAST_LINE = 30 * PICTURE_DENSITY;
const FAMILIES = '"PingFang SC", "Microsoft YaHei", sans-serif';

/** Adds the caption, if there is one, and the address below the picture. */
export async function addShareWatermark(
  picture: string,
  address: string,
  caption: string,
): Promise<string> {
  const image = await loadImage(picture);
  const { naturalWidth: width, naturalHeight: height } = image;
  // A picture 2000 pixels high gets lines of 90, unless `LEAST_LINE` is more.
  const line = Math.max(LEAST_LINE, Math.round(height * 0.045));
  const footer = caption ? 2 * line : line;
  return drawPicture(width, height + footer, (pen) => {
    pen.drawImage(image, 0, 0);
    pen.fillStyle = '#ffffff';
    pen.fillRect(0, height, width, footer);
    pen.textAlign = 'center';
    pen.textBaseline = 'middle';
    const write = (text: string, color: string, size: number, middle: number) => {
      const setSize = (pixels: number) => (pen.font = `500 ${pixels}px ${FAMILIES}`);
      const pixels = Math.round(line * size);
      // `measureText` uses the current font, so the full size has to be set before measuring.
      setSize(pixels);
      // A text that is too wide gets a smaller font.
      const room = (width * 0.96) / pen.measureText(text).width;
      // Text 1200 wide on a picture 1000 wide has 960 to fill, so `room` is 0.8 and 40 pixels
      // become 32.
      if (room < 1) setSize(pixels * room);
      pen.fillStyle = color;
      pen.fillText(text, width / 2, middle);
    };
    if (caption) {
      pen.fillStyle = '#e5e7eb';
      pen.fillRect(0, height, width, 1);
      write(caption, '#374151', 0.46, height + line / 2);
    }
    // Counted from the bottom edge, so the address sits in the last line with or without a
    // caption.
    write(address, '#6b7280', 0.52, height + footer - line / 2);
  });
}
