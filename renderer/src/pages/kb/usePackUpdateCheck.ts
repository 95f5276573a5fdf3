/*
 * Runs the check for new versions, reloads the pack list through the caller's function and puts
 * the result into one message. The report combines the reloaded list with the skills and the
 * sign-in flag that the check returned.
 */
import { errMsg } from '@vondrel/bridge';
import type { PackList } from '@vondrel/bridge';
import { useState } from 'react';
import { useDialog } from '../../ui/DialogProvider';

/** Checks for new versions and lists them. It downloads only skills. */
export function usePackUpdateCheck(refreshPacks: () => Promise<PackList | undefined>) {
  const { alert } = useDialog();
  const [isChecking, setChecking] = useState(false);

  async function check(): Promise<void> {
    setChecking(true);
    try {
      const { skills, versionRefreshed } = await desk.materials.checkUpdates();
      const packs = await refreshPacks();
      // No list means that it couldn't be read, so there is nothing to report and no message
      // appears from here.
      if (packs) void alert(reportOf(packs, versionRefreshed, skills.filter(isReady).length));
    } catch (error) {
      void alert(`检查更新失败：${errMsg(error)}`);
    } finally {
      setChecking(false);
    }
  }
  return { isChecking, check };
}

const isReady = ({ ready }: { ready: boolean }) => ready;

function reportOf({ list, remoteOk }: PackList, isSignedIn: boolean, skills: number): string {
  const updates = list.filter(({ status }) => status === 'update');
  // `name` falls back to the id only if it is undefined.
  const lines = updates.map(
    ({ id, name = id, localVersion, version }) => `· ${name}（v${localVersion} → v${version}）`,
  );
  if (!remoteOk) lines.push('内容源暂不可达，没有取到内容包版本。');
  else if (updates.length === 0) lines.push('内容包已是最新。');
  else {
    // The pack lines exist already, so the heading goes in front: two updates give a heading, two
    // lines and the hint.
    lines.unshift(`发现 ${updates.length} 个内容包有新版本：`);
    lines.push('到「分册管理」点各自的「更新」即可。');
  }
  if (!isSignedIn) lines.push('（未登录：本次没有复查技能）');
  if (skills > 0) lines.push(`技能内容已复查（${skills} 个就绪）`);
  return lines.join('\n');
}
