/**
 * A pack's content and its pictures in one file: "VDKP", the version, the content as JSON, then
 * each picture with its path. Every length is an unsigned number of 32 bits, little end first.
 */
export function packContainer(json: string, pictures: Readonly<Record<string, string>>): Buffer {
  const withLength = (text: string): Buffer[] => {
    const bytes = Buffer.from(text);
    return [uint32(bytes.length), bytes];
  };
  const entries = Object.entries(pictures);
  return Buffer.concat([
    Buffer.from('VDKP\u0001'),
    ...withLength(json),
    uint32(entries.length),
    ...entries.flatMap(([path, picture]) => [...withLength(path), ...withLength(picture)]),
  ]);
}

function uint32(value: number): Buffer {
  const bytes = Buffer.alloc(4);
  bytes.writeUInt32LE(value);
  return bytes;
}
