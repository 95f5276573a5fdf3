import { drawPicture, loadImage } from '../picture/canvas';

const FAMILIES = '"PingFang SC", "Microsoft YaHei", sans-serif';

/** The picture with the caption, if there is one, and the address below it. */
export async function addShareWatermark(
  picture: string,
  address: string,
  caption: string,
): Promise<string> {
  const image = await loadImage(picture);
  const { naturalWidth: width, naturalHeight: height } = image;
  const line = Math.max(30, Math.round(height * 0.045));
  const footer = caption ? 2 * line : line;
  return drawPicture(width, height + footer, (pen) => {
    pen.drawImage(image, 0, 0);
    pen.fillStyle = '#ffffff';
    pen.fillRect(0, height, width, footer);
    pen.textAlign = 'center';
    pen.textBaseline = 'middle';
    const write = (text: string, color: string, size: number, middle: number) => {
      pen.fillStyle = color;
      pen.font = `500 ${Math.round(line * size)}px ${FAMILIES}`;
      pen.fillText(text, width / 2, middle);
    };
    if (caption) {
      pen.fillStyle = '#e5e7eb';
      pen.fillRect(0, height, width, 1);
      write(caption, '#374151', 0.46, height + line / 2);
    }
    write(address, '#6b7280', 0.52, height + footer - line / 2);
  });
}
