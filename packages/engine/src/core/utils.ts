/** A record without fields, which look-ups return when they find nothing. */
type Empty<T> = { readonly [K in keyof T]?: undefined };

/**
 * A record or the empty record. Reading any field tells them apart, because it is `undefined` on
 * the empty one.
 */
export type OrEmpty<T> = T | Empty<T>;

type AnyEmpty = { readonly [field: string]: undefined };

export const ObjectUtil = {
  /** True for no value, for a record without fields and for one whose fields all hold NaN. */
  isNull(value: unknown): value is AnyEmpty | null | undefined {
    if (value === null || value === undefined) return true;
    if (typeof value !== 'object') return false;
    for (const field in value) {
      if (!Number.isNaN((value as Record<string, unknown>)[field])) return false;
    }
    // A map or a date has no fields either, but is a value.
    return Object.getPrototypeOf(value) === Object.prototype;
  },

  getValueFromMap<K, V>(map: ReadonlyMap<K, V>, key: K): OrEmpty<V> {
    return map.has(key) ? (map.get(key) as V) : {};
  },
};

/** The record itself, for look-ups that always find one. An empty record is a bug in the engine. */
export function present<T>(record: OrEmpty<T> | undefined): T {
  if (ObjectUtil.isNull(record)) throw new Error('记录不存在');
  return record as T;
}

export const NumberUtil = {
  isOdd(value: number): boolean {
    return Math.abs(value) % 2 !== 0;
  },
};

/** The remainder from 0 to `cycle` − 1, for negative values too. */
export const modulo = (value: number, cycle: number): number => ((value % cycle) + cycle) % cycle;

export const StringUtil = {
  /** Zero-filled on the left; of a longer number only the last digits remain. */
  prefixInteger(value: number, length: number): string {
    return ('0'.repeat(length - 1) + value).slice(-length);
  },
};

/** A linear congruential generator: the same seed gives the same draws. */
export class SeededRandom {
  constructor(private seed: number) {}

  next(): number {
    this.seed = (this.seed * 9301 + 49297) % 233280;
    return this.seed / 233280;
  }

  /** Both bounds can occur. */
  nextInt(min: number, max: number): number {
    return Math.floor(this.next() * (max - min + 1)) + min;
  }

  nextFloat(min: number, max: number): number {
    return this.next() * (max - min) + min;
  }
}
