import path from 'node:path';
import sharp from 'sharp';
import { root } from '../lib/root.mjs';

const DRAWING = path.join(root, 'renderer/public/icons/vondrel.svg');
const DRAWN_SIZE = 32;
const DOTS_PER_INCH = 72;

/** The icon file for Windows: a list of the pictures, then the pictures. */
export async function windowsIcon() {
  const pictures = await Promise.all([16, 20, 24, 32, 40, 48, 64, 256].map(draw));
  const head = Buffer.alloc(6 + 16 * pictures.length);
  head.writeUInt16LE(1, 2);
  head.writeUInt16LE(pictures.length, 4);
  let at = head.length;
  pictures.forEach(({ size, png }, index) => {
    const entry = 6 + 16 * index;
    // Width and height have one byte each, where 0 means 256.
    head.writeUInt16LE((size % 256) * 0x101, entry);
    head.writeUInt16LE(1, entry + 4);
    head.writeUInt16LE(32, entry + 6);
    head.writeUInt32LE(png.length, entry + 8);
    head.writeUInt32LE(at, entry + 12);
    at += png.length;
  });
  return Buffer.concat([head, ...pictures.map(({ png }) => png)]);
}

/** In the icon file for macOS, the name of a picture tells its size. */
const MAC_NAMES = { ic11: 32, ic12: 64, ic07: 128, ic08: 256, ic09: 512, ic10: 1024 };

/** The icon file for macOS. */
export async function macIcon() {
  const parts = await Promise.all(
    Object.entries(MAC_NAMES).map(async ([name, size]) => named(name, (await draw(size)).png)),
  );
  return named('icns', Buffer.concat(parts));
}

function named(name, content) {
  const head = Buffer.alloc(8);
  head.write(name, 'latin1');
  head.writeUInt32BE(head.length + content.length, 4);
  return Buffer.concat([head, content]);
}

async function draw(size) {
  const density = (DOTS_PER_INCH * size) / DRAWN_SIZE;
  return { size, png: await sharp(DRAWING, { density }).resize(size, size).png().toBuffer() };
}
