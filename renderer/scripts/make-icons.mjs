// Draws the pictures of the sidebar from their sources:
//   node renderer/scripts/make-icons.mjs
import { mkdir, readdir } from 'node:fs/promises';
import { basename } from 'node:path';
import { fileURLToPath } from 'node:url';
import sharp from 'sharp';

const sources = fileURLToPath(new URL('../icons/', import.meta.url));
const target = fileURLToPath(new URL('../public/icons/', import.meta.url));

// Made before the loop, as sharp does not create folders; recursive also accepts an existing one.
await mkdir(target, { recursive: true });
for (const file of await readdir(sources)) {
  const png = `${target}${basename(file, '.svg')}.png`;
  // Density 288 is four times sharp's default of 72, so vectors are rasterised large before the
  // resize to 96 pixels.
  await sharp(`${sources}${file}`, { density: 288 }).resize(96).png({ palette: true }).toFile(png);
}
