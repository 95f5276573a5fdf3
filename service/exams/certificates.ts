/*
 * Records a passed exam in the database and tells the user about it. One call takes the next
 * certificate number, writes the certificate row, sets the level on the account, creates or
 * updates the researcher entry and then sends a notice. The number is returned to the caller.
 */
import type { Database } from 'better-sqlite3';
import { notify } from '../subjects/messages';
import { localTime } from '../times';
import type { Level } from './levels';

export const CERTIFICATE_TABLE = `
  create table if not exists certificate (
    certNo text primary key,
    accountId integer not null,
    targetLevel text not null,
    status integer not null,
    issueTime text not null
  );`;

/**
 * Issues a certificate. It makes the user a researcher, who is in the ranking and can answer paid
 * topics.
 */
export function certify(db: Database, accountId: number, { code, name }: Level): string {
  // The last six characters count across levels, so `VDL2-000008` follows `VDL1-000007`. Adding 0
  // makes them numbers, and an empty table gives null, hence 000001.
  const last = db.prepare<[], number>('select max(substr(certNo, -6) + 0) from certificate');
  const certNo = `VD${code}-${String((last.pluck().get() ?? 0) + 1).padStart(6, '0')}`;
  const now = localTime();
  db.prepare('insert into certificate values (?, ?, ?, 1, ?)').run(certNo, accountId, code, now);
  db.prepare('update account set certLevel = ? where id = ?').run(code, accountId);
  db.prepare(
    `insert into researcher values (?, ?, ?, ?, ?, '', '', 0, 0)
     on conflict do update set levelDisplay = excluded.levelDisplay,
       levelName = excluded.levelName, certNo = excluded.certNo, certDate = excluded.certDate`,
  ).run(accountId, code, name, certNo, now.slice(0, 10));
  notify(db, accountId, {
    msgType: 4,
    msgTypeDesc: '系统通知',
    title: '证书已颁发',
    content: `恭喜通过${name}认证，证书号 ${certNo}。现在可以回应付费话题了。`,
  });
  return certNo;
}
