import type { ShellImage, ShellImages } from './api';

const READABLE = new Set(['png', 'jpeg', 'webp']);
/** Limits memory, because a small file can contain a huge picture. */
const MOST_PIXELS = 200_000_000;

/** Loaded with the first picture, because the decoder is large and seldom needed. */
async function decoder() {
  return (await import('sharp')).default;
}

class Picture implements ShellImage {
  constructor(
    /** The picture in its `format`; empty if there is no picture. */
    private readonly bytes: Uint8Array,
    private readonly format: string,
    readonly width: number,
    readonly height: number,
  ) {}

  get empty(): boolean {
    return this.width === 0 || this.height === 0;
  }

  async toPng(): Promise<Uint8Array> {
    if (this.empty || this.format === 'png') return this.bytes;
    return (await decoder())(this.bytes).png().toBuffer();
  }

  async toJpeg(quality: number): Promise<Uint8Array> {
    if (this.empty) return this.bytes;
    const image = (await decoder())(this.bytes).flatten({ background: '#ffffff' });
    return image.jpeg({ quality: Math.min(100, Math.max(1, Math.round(quality))) }).toBuffer();
  }

  async toDataUrl(): Promise<string> {
    const png = Buffer.from(await this.toPng());
    return `data:image/png;base64,${png.toString('base64')}`;
  }

  async resize(size: { width?: number; height?: number }): Promise<ShellImage> {
    if (this.empty) return this;
    const { data, info } = await (
      await decoder()
    )(this.bytes)
      .resize({ ...size, fit: size.width && size.height ? 'fill' : 'cover' })
      .png()
      .toBuffer({ resolveWithObject: true });
    return new Picture(data, 'png', info.width, info.height);
  }
}

export const NO_IMAGE: ShellImage = new Picture(new Uint8Array(), 'png', 0, 0);

/** Reads the size from the header of the PNG, so that captures don't need the decoder. */
export function pngImage(bytes: Buffer): ShellImage {
  return new Picture(bytes, 'png', bytes.readUInt32BE(16), bytes.readUInt32BE(20));
}

/** Joins pictures of the same width into one, from top to bottom. */
export async function stack(parts: ShellImage[]): Promise<ShellImage> {
  const [first] = parts;
  if (!first || parts.length === 1) return first ?? NO_IMAGE;
  const height = parts.reduce((sum, part) => sum + part.height, 0);
  let top = 0;
  const layers = [];
  for (const part of parts) {
    layers.push({ input: Buffer.from(await part.toPng()), left: 0, top });
    top += part.height;
  }
  const canvas = { width: first.width, height, channels: 4 as const, background: '#ffffff' };
  return pngImage(await (await decoder())({ create: canvas }).composite(layers).png().toBuffer());
}

export const images: ShellImages = {
  async fromBytes(bytes) {
    try {
      const image = (await decoder())(bytes);
      const { format, width, height, orientation = 1 } = await image.metadata();
      if (!READABLE.has(format) || width * height > MOST_PIXELS) return NO_IMAGE;
      if (orientation === 1 && format !== 'png') {
        // Decodes the whole picture once, which fails if it is damaged.
        await image.stats();
        return new Picture(bytes, format, width, height);
      }
      // Turns camera pictures upright. A PNG is always written anew, because callers get its bytes
      // as they are, and the file may contain the place and the time.
      return pngImage(await image.rotate().png().toBuffer());
    } catch {
      return NO_IMAGE;
    }
  },
  async fromDataUrl(dataUrl) {
    const [, base64] = /^data:image\/[\w.+-]+;base64,(.*)$/s.exec(dataUrl) ?? [];
    return base64 ? images.fromBytes(Buffer.from(base64, 'base64')) : NO_IMAGE;
  },
};
