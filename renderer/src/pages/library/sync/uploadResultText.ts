/*
 * Builds the message after an upload: a headline, then a part for each kind of trouble that
 * occurred, and the caller's line at the end. `issueLines` shortens long lists, while their
 * headings keep the full count.
 */
import type { SyncPushResult, UploadIssue } from '@vondrel/bridge';

const MOST_SKIPPED = 8;
const MOST_WARNED = 5;

/** The result of an upload for the user. `noteLine` is the last line, about the notes. */
export function uploadResultText(result: SyncPushResult, noteLine: string): string {
  const { pushed, skipped, cleaned, issues, duplicates } = result;
  // Only a run that uploaded nothing and skipped something counts as empty: 0 pushed and 0 skipped
  // still reads as a success, as does 3 pushed and 2 skipped.
  const lines = [
    skipped > 0 && pushed === 0
      ? `没有可上传的命例：${skipped} 条被跳过（原因见下）`
      : `上传成功，共 ${pushed} 条命盘已同步到服务器`,
  ];
  if (cleaned > 0) lines.push(`· ${cleaned} 条命例的八字含空格，已自动规范为 8 字后上传`);

  const skips = issues.filter(({ kind }) => kind === 'skip');
  if (skips.length > 0)
    lines.push(`· ${skips.length} 条未上传：`, ...issueLines(skips, MOST_SKIPPED));
  const warnings = issues.filter(({ kind }) => kind === 'warn');
  if (warnings.length > 0)
    lines.push(`· ${warnings.length} 条命例有字段未同步：`, ...issueLines(warnings, MOST_WARNED));

  if (duplicates) {
    const samples = duplicates.samples.map(({ name, n }) => `${name}×${n}`).join('、');
    lines.push(
      `· 注意：本次有 ${duplicates.groups} 组同名命例（共 ${duplicates.count} 条，如 ${samples}），` +
        '云端按姓名匹配会每组只保留 1 条（本机数据不受影响）',
    );
  }
  return [...lines, ...differingLine(result), noteLine].join('\n');
}

/** Empty if no person differs. */
export const differingLine = ({ differing }: Pick<SyncPushResult, 'differing'>): string[] =>
  differing > 0 ? [`· ${differing} 条命例本机与云端不同，两边都未改动`] : [];

function issueLines(issues: readonly UploadIssue[], most: number): string[] {
  const lines = issues
    .slice(0, most)
    .map(({ name, reason }) => `   · ${name.trim() || '(未命名)'}：${reason}`);
  // With a limit of 8, nine issues give eight names and a closing total, while eight give just the
  // names.
  return issues.length > most ? [...lines, `   · …等共 ${issues.length} 条`] : lines;
}
