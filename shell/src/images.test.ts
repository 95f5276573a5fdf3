/*
 * Runs the real decoder on small generated pictures and on unusable input. Readable bytes must
 * give an image with the right size, and all others the empty image instead of an error.
 */
import sharp from 'sharp';
import { expect, test } from 'vitest';
import { images } from './images';

const red = sharp({ create: { width: 40, height: 20, channels: 4, background: '#ff000080' } });

test.each(['png', 'jpeg', 'webp'] as const)('a picture in %s is read', async (format) => {
  const bytes = await red.clone().toFormat(format).toBuffer();
  const image = await images.fromBytes(bytes);
  expect([image.width, image.height, image.empty]).toEqual([40, 20, false]);
  // The data URL always holds a PNG, so this second reading takes the path that writes the picture
  // anew, whatever the first format was.
  const again = await images.fromDataUrl(await image.toDataUrl());
  expect([again.width, again.height]).toEqual([40, 20]);
  // Without a height the ratio is kept: 20 wide gives 10 high.
  const half = await again.resize({ width: 20 });
  expect([half.width, half.height]).toEqual([20, 10]);
});

test('a JPEG puts white behind transparent pixels', async () => {
  const image = await images.fromBytes(await red.clone().png().toBuffer());
  const { data } = await sharp(await image.toJpeg(100))
    .raw()
    .toBuffer({ resolveWithObject: true });
  // Alpha 0x80 is 128 of 255, so white adds 127 to green and blue, while red stays 255. JPEG is
  // lossy, hence the tolerance.
  for (const [index, wanted] of [255, 127, 127].entries())
    expect(Math.abs(data[index]! - wanted)).toBeLessThan(4);
});

test('a PNG loses the metadata of its file', async () => {
  const exif = { IFD0: { ImageDescription: '家里的书桌' } };
  const image = await images.fromBytes(await red.clone().withExif(exif).png().toBuffer());
  expect((await sharp(await image.toPng()).metadata()).exif).toBeUndefined();
});

/**
 * Cutting off its end leaves the header readable, so only decoding the pixels can reveal the
 * damage.
 */
const png = await red.clone().png().toBuffer();
const hugePicture = () =>
  sharp({ create: { width: 15_000, height: 15_000, channels: 3, background: '#fff' } })
    .png({ compressionLevel: 1, palette: false })
    .toBuffer();
test.each([
  ['nothing', new Uint8Array()],
  ['text', Buffer.from('no picture')],
  ['a small file that unpacks to 225 million pixels', await hugePicture()],
  ['half a picture', png.subarray(0, png.length - 30)],
  [
    'an SVG, which may refer to other files',
    Buffer.from('<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>'),
  ],
])('%s gives an empty image', async (_what, bytes) => {
  expect((await images.fromBytes(bytes)).empty).toBe(true);
});
