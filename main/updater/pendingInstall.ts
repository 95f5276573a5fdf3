import { readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import type { Shell } from '@vondrel/shell';
import { writeWhole } from '../lib/writeWhole';
import { isNewer } from './versions';

const markerIn = (userData: string) => join(userData, 'update-pending.json');

export function notePendingInstall(userData: string, targetVersion: string): void {
  try {
    writeWhole(markerIn(userData), JSON.stringify({ targetVersion }));
  } catch (failure) {
    console.error('[updater] 写待生效标记失败:', failure);
  }
}

/** Tells the user, once, if this version is older than the update that should have started. */
export function verifyPendingInstall({ app, dialogs }: Pick<Shell, 'app' | 'dialogs'>): void {
  const target = takeTarget(markerIn(app.paths.userData));
  if (!isNewer(target, app.version)) return;
  console.warn(`[updater] 更新未生效: 期望 v${target}, 实际 v${app.version}`);
  dialogs
    .showMessageBox({
      type: 'warning',
      title: '更新未安装成功',
      message: `本次更新（v${target}）没有安装成功`,
      detail: [
        `当前仍是 v${app.version}，应用可以正常使用。`,
        '',
        '可能是新版本没有能在这台电脑上启动。',
        '可以到官网下载新版本的压缩包，解压后直接运行其中的 Vondrel，原有数据与设置不受影响。',
      ].join('\n'),
      buttons: ['我知道了'],
    })
    .catch((failure: unknown) => console.error('[updater] 提示无法显示:', failure));
}

function takeTarget(marker: string): string {
  try {
    const { targetVersion } = Object(JSON.parse(readFileSync(marker, 'utf8'))) as {
      targetVersion?: unknown;
    };
    return typeof targetVersion === 'string' ? targetVersion : '';
  } catch {
    return '';
  } finally {
    try {
      rmSync(marker, { force: true });
    } catch {
      // At worst, the user is told again at the next start.
    }
  }
}
