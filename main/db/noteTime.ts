const STORE_TIME = /^\d{4}-\d{2}-\d{2} \d{2}:\d{2}:\d{2}$/;
const ISO_TIME = /^\d{4}-\d{2}-\d{2}([T ]\d{2}:\d{2}(:\d{2}(\.\d+)?)?)?\s*(Z|[+-]\d{2}:?\d{2})?$/i;

/** The milliseconds of a time text; stored texts are in UTC. */
export function noteTimeMs(text: string | null | undefined, fallback = Date.now()): number {
  const trimmed = String(text ?? '').trim();
  if (!ISO_TIME.test(trimmed)) return fallback;
  const ms = Date.parse(STORE_TIME.test(trimmed) ? `${trimmed.replace(' ', 'T')}Z` : trimmed);
  return Number.isNaN(ms) ? fallback : ms;
}

const YEAR_0 = Date.parse('0000-01-01T00:00:00Z');
const YEAR_10000 = Date.parse('+010000-01-01T00:00:00Z');

/** Formats a time as YYYY-MM-DD HH:MM:SS in UTC. An invalid time gives the current one. */
export function msToTimeStr(ms: number | null | undefined): string {
  const valid = ms && ms >= YEAR_0 && ms < YEAR_10000 ? ms : Date.now();
  return new Date(valid).toISOString().slice(0, 19).replace('T', ' ');
}
