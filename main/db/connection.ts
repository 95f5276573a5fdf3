import { existsSync } from 'node:fs';
import type { Database } from 'better-sqlite3';

/** The one open database of the process. */
let current: { db: Database; path: string } | undefined;

export function getDb(): Database {
  if (!current) throw new Error('数据库未初始化');
  // An open file can be deleted or moved away, and what is written then is lost in silence.
  if (!existsSync(current.path)) {
    throw new Error(`数据库文件已不在原处，放回后即可继续：${current.path}`);
  }
  return current.db;
}

export function isDbReady(): boolean {
  return current !== undefined;
}

/** The path of the open database, or the empty text. */
export function getCurrentDbPath(): string {
  return current?.path ?? '';
}

/** Puts a prepared database into use and closes the former one. */
export function replaceDb(db: Database, path: string): void {
  const former = current?.db;
  current = { db, path };
  try {
    former?.close();
  } catch (err) {
    console.error('[db] 关闭旧库失败（已忽略，继续使用新库）：', err);
  }
}

export function closeDb(): void {
  const db = current?.db;
  current = undefined;
  db?.close();
}
