/*
 * Splits the upload text into lines and compares them for an empty result and for one whose two
 * issue lists both exceed their limits.
 */
import type { SyncPushResult, UploadIssue } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { uploadResultText } from './uploadResultText';

/**
 * The first name is empty, so each list also covers the placeholder for a missing name.
 */
const issues = (kind: UploadIssue['kind'], count: number): UploadIssue[] =>
  Array.from({ length: count }, (_, n) => ({
    uid: String(n),
    name: n === 0 ? '' : `甲${n}`,
    kind,
    reason: kind,
  }));
const textOf = (part: Partial<SyncPushResult>) =>
  uploadResultText(
    { pushed: 0, skipped: 0, cleaned: 0, issues: [], differing: 0, ...part },
    '批注：—',
  ).split('\n');

test('the result lists every person that was not fully uploaded', () => {
  expect(textOf({})).toEqual(['上传成功，共 0 条命盘已同步到服务器', '批注：—']);
  const lines = textOf({
    skipped: 9,
    cleaned: 2,
    issues: [...issues('warn', 10), ...issues('skip', 9)],
    duplicates: {
      groups: 2,
      count: 5,
      samples: [
        { name: '乙', n: 3 },
        { name: '丙', n: 2 },
      ],
    },
  });
  expect(lines.slice(0, 4)).toEqual([
    '没有可上传的命例：9 条被跳过（原因见下）',
    '· 2 条命例的八字含空格，已自动规范为 8 字后上传',
    '· 9 条未上传：',
    '   · (未命名)：skip',
  ]);
  // Indexes 3 to 10 hold the eight skipped persons that are shown, so 甲7 is the last before the
  // total.
  expect(lines.slice(10, 13)).toEqual([
    '   · 甲7：skip',
    '   · …等共 9 条',
    '· 10 条命例有字段未同步：',
  ]);
  // The warnings start at index 13 and stop after five, which puts 甲4 at 17.
  expect(lines.slice(17)).toEqual([
    '   · 甲4：warn',
    '   · …等共 10 条',
    '· 注意：本次有 2 组同名命例（共 5 条，如 乙×3、丙×2），云端按姓名匹配会每组只保留 1 条（本机数据不受影响）',
    '批注：—',
  ]);
});
