/*
 * Loads a finished picture, draws it at the top of a taller one, and writes the caption lines and
 * then the address centred in a white strip below. Text sizes and positions in the strip all
 * derive from one line height, which grows with the picture.
 */
import { PICTURE_DENSITY } from '@vondrel/bridge';
import { asShown } from '../../lib/chinese/display';
import { drawPicture, loadImage } from '../picture/canvas';
import type { BoardCaption } from './caption';

const LEAST_LINE = 30 * PICTURE_DENSITY;

/** Adds the caption, if there is one, and the address, if it is given, below the picture. */
export async function captioned(
  picture: string,
  { lines, names }: BoardCaption,
  address?: string,
): Promise<string> {
  if (lines.length === 0 && !address) return picture;
  const image = await loadImage(picture);
  const { naturalWidth: width, naturalHeight: height } = image;
  const { fontFamily } = getComputedStyle(document.body);
  const line = Math.max(LEAST_LINE, Math.round(height * 0.045));
  // The lines of a caption stand closer together.
  const caption = lines.length > 0 ? Math.round(line * (0.3 + 0.7 * lines.length)) : 0;
  // With a line of 100 pixels, two caption lines take 170 and the address makes it 270. The
  // captions are then centred at 50 and 120 and the address at 220 below the picture.
  const footer = caption + (address ? line : 0);
  return drawPicture(width, height + footer, (pen) => {
    pen.drawImage(image, 0, 0);
    pen.fillStyle = '#ffffff';
    pen.fillRect(0, height, width, footer);
    pen.textAlign = 'center';
    pen.textBaseline = 'middle';
    const write = (text: string, color: string, size: number, middle: number) => {
      const setSize = (pixels: number) => (pen.font = `500 ${pixels}px ${fontFamily}`);
      const pixels = Math.round(line * size);
      // `measureText` uses the current font, so the full size must be set first. Width grows with
      // font size, so scaling by `room` makes the text fit 96% of the width.
      setSize(pixels);
      // A text that is too wide gets a smaller font.
      const room = (width * 0.96) / pen.measureText(text).width;
      if (room < 1) setSize(pixels * room);
      pen.fillStyle = color;
      pen.fillText(text, width / 2, middle);
    };
    lines.forEach((text, i) =>
      write(asShown(text, names), '#374151', 0.46, height + line * (0.5 + 0.7 * i)),
    );
    if (address) write(address, '#6b7280', 0.52, height + footer - line / 2);
    if (lines.length === 0) return;
    pen.fillStyle = '#e5e7eb';
    pen.fillRect(0, height, width, 1);
  });
}
