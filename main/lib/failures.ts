import type { OkResult } from '@vondrel/bridge';

const FULL = '磁盘空间不足，没有保存。请腾出空间后重试';
const IN_USE = '文件正被其他程序占用。请关闭该程序，或稍后重试';
const FORBIDDEN = '没有读写该文件的权限。请检查文件和所在的文件夹';
const MISSING = '找不到该文件或文件夹，可能已被移动或删除。请检查它的位置';

/** Messages for error codes of the disk and the database, which tell the user what to do. */
const SENTENCES: [code: RegExp, sentence: string][] = [
  // SHMSIZE: there is no room for the shared-memory file that SQLite needs beside the database.
  [/^(SQLITE_FULL|SQLITE_IOERR_SHMSIZE|ENOSPC|EDQUOT)$/, FULL],
  [/^(SQLITE_BUSY|SQLITE_LOCKED|EBUSY$)/, IN_USE],
  [/^(SQLITE_READONLY|SQLITE_PERM|EACCES$|EPERM$|EROFS$)/, FORBIDDEN],
  [/^(ENOENT|ENOTDIR)$/, MISSING],
  [/^EISDIR$/, '该位置已有同名的文件夹。请换一个名称'],
  [/^EEXIST$/, '该位置已有同名的文件。请换一个名称'],
  [/^ENAMETOOLONG$/, '文件名太长。请换一个短些的名称'],
  [/^SQLITE_CANTOPEN/, '数据库文件无法打开。请检查文件、所在的文件夹和读写权限'],
  [/^SQLITE_NOTADB$/, '该文件不是数据库，或已损坏'],
  [/^SQLITE_CORRUPT/, '数据库文件已损坏。请用备份替换它'],
  [/^SQLITE_IOERR/, '读写数据库文件时出错。请检查磁盘后重试'],
];

/** The message to show for a failure, without the name of its type. */
export function messageOf(failure: unknown): string {
  return sentenceOf(failure) ?? (failure instanceof Error ? failure.message : String(failure));
}

/** Undefined if the failure has nothing to do with a file. */
export function sentenceOf(failure: unknown): string | undefined {
  const { code } = Object(failure) as { code?: unknown };
  if (typeof code !== 'string') return undefined;
  return SENTENCES.find(([pattern]) => pattern.test(code))?.[1];
}

export const isDiskFull = (failure: unknown): boolean => sentenceOf(failure) === FULL;

/** For operations whose failures are expected: the page shows the sentence in place. */
export function okResult<Data extends object>(work: () => Data): OkResult<Data> {
  try {
    return { ok: true, ...work() };
  } catch (failure) {
    return { ok: false, error: messageOf(failure) };
  }
}
