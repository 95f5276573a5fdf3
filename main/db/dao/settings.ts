import { getDb } from '../connection';

const UPSERT =
  'insert into settings (key, value) values (?, ?) on conflict(key) do update set value = excluded.value';

/** In an archive that others have made, a value may be a number. Pages would not open with it. */
const SELECT = 'select key, cast(value as text) value from settings';

export function getSetting(key: string): string | undefined {
  const row = getDb()
    .prepare<[string], { value: string | null }>(`${SELECT} where key = ?`)
    .get(key);
  return row?.value ?? undefined;
}

export function setSetting(key: string, value: string): void {
  getDb().prepare(UPSERT).run(key, value);
}

export function getAllSettings(): Record<string, string> {
  const rows = getDb().prepare<[], { key: string; value: string }>(SELECT);
  return Object.fromEntries(rows.all().map(({ key, value }) => [key, value]));
}

/** Saves all entries or, if one fails, none. */
export function setSettings(entries: Record<string, string>): void {
  const db = getDb();
  const upsert = db.prepare(UPSERT);
  db.transaction(() => {
    for (const [key, value] of Object.entries(entries)) upsert.run(key, value);
  })();
}

export function deleteSetting(key: string): void {
  getDb().prepare('delete from settings where key = ?').run(key);
}
