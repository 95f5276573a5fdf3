/**
 * Converts bytes for `encode` and `decode`, which turn plain data into text for messages between a
 * page and the main process. Most of it is plain JSON; only values that JSON would lose (byte
 * arrays, `undefined` in lists, NaN and the infinities) are marked.
 */
export interface BytesCodec {
  toBase64(bytes: Uint8Array): string;
  fromBase64(text: string): Uint8Array;
}

const MARK = '$shell';

type Marked = { [MARK]: 'undefined' | 'number' | 'bytes' | 'record'; value?: unknown };

export function encode(value: unknown, codec: BytesCodec): string {
  // Plain values skip the copying in `mark`. The value travels as the only item of an array:
  // `undefined` becomes `[{"$shell":"undefined"}]`.
  return JSON.stringify([survivesJson(value) ? value : mark(value, codec)]);
}

export function decode(text: string, codec: BytesCodec): unknown {
  const [value] = JSON.parse(text) as unknown[];
  // Without the quoted mark in the text there is nothing to restore, so the walk is skipped. A
  // plain string equal to the mark also starts the walk, which leaves it unchanged.
  return text.includes(`"${MARK}"`) ? unmark(value, codec) : value;
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null;
}

function survivesJson(value: unknown): boolean {
  switch (typeof value) {
    case 'number':
      return Number.isFinite(value);
    case 'undefined':
      return false;
    case 'object':
      if (value === null) return true;
      if (Array.isArray(value)) return value.every(survivesJson);
      // A record with a key equal to the mark counts as not surviving, because `unmark` would
      // otherwise mistake it for a marked value.
      if (ArrayBuffer.isView(value) || value instanceof ArrayBuffer || MARK in value) return false;
      // JSON drops undefined properties, which is accepted here; in a list it would turn them into
      // null, so there they need a mark.
      for (const item of Object.values(value))
        if (item !== undefined && !survivesJson(item)) return false;
      return true;
    case 'function':
    case 'symbol':
      throw new TypeError(`A ${typeof value} could not be cloned.`);
    default:
      return true;
  }
}

function mark(value: unknown, codec: BytesCodec): unknown {
  if (value === undefined) return { [MARK]: 'undefined' };
  if (typeof value === 'number' && !Number.isFinite(value))
    return { [MARK]: 'number', value: String(value) };
  if (!isRecord(value)) return value;
  if (Array.isArray(value)) return value.map((item) => mark(item, codec));
  if (value instanceof ArrayBuffer)
    return { [MARK]: 'bytes', value: codec.toBase64(new Uint8Array(value)) };
  if (ArrayBuffer.isView(value)) {
    // A view may cover only part of its buffer: for a `Uint16Array` of 2 items at offset 4, just
    // bytes 4 to 7 are sent. The kind of view isn't recorded; decoding yields what `fromBase64`
    // returns.
    const bytes = new Uint8Array(value.buffer, value.byteOffset, value.byteLength);
    return { [MARK]: 'bytes', value: codec.toBase64(bytes) };
  }
  const copy = mapRecord(value, (item) => (item === undefined ? item : mark(item, codec)));
  // Wrapping keeps the record's own key apart from a real mark: `{ $shell: 1 }` becomes `{ $shell:
  // 'record', value: { $shell: 1 } }`.
  return MARK in value ? { [MARK]: 'record', value: copy } : copy;
}

function unmark(value: unknown, codec: BytesCodec): unknown {
  if (!isRecord(value)) return value;
  if (Array.isArray(value)) return value.map((item) => unmark(item, codec));
  if (!(MARK in value)) return mapRecord(value, (item) => unmark(item, codec));
  const marked = value as Marked;
  switch (marked[MARK]) {
    case 'undefined':
      return undefined;
    case 'number':
      // Reverses `String(value)` in `mark`: 'NaN', 'Infinity' and '-Infinity' all parse back.
      return Number(marked.value);
    case 'bytes':
      return codec.fromBase64(String(marked.value));
    case 'record':
      // Goes through the inner record's items directly, since `unmark` on the record itself would
      // read its own key as a mark.
      return mapRecord(marked.value as Record<string, unknown>, (item) => unmark(item, codec));
  }
}

/** `fromEntries` defines the keys, so that `__proto__` stays a key like any other. */
function mapRecord(record: Record<string, unknown>, change: (value: unknown) => unknown) {
  return Object.fromEntries(Object.entries(record).map(([key, item]) => [key, change(item)]));
}
