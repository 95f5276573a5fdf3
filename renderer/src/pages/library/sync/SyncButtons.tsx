import { errMsg } from '@vondrel/bridge';
import type { SettledDifference } from '@vondrel/bridge';
import { useState } from 'react';
import { useActions, useApp } from '../../../app';
import { needsLogin } from '../../../lib/serviceFailures';
import { useDialog } from '../../../ui/DialogProvider';
import { DifferencesBox } from './DifferencesBox';
import { syncNotesWithConfirm } from './syncNotes';
import { differingLine, uploadResultText } from './uploadResultText';
import './SyncButtons.css';

/** Copies the archive to the user's account and back; the notes follow with their consent. */
export function SyncButtons() {
  const [running, setRunning] = useState<'push' | 'pull' | null>(null);
  const user = useApp((app) => app.user);
  const isUserKnown = useApp((app) => app.userReady);
  const { setShowLogin, setSettingValue } = useActions();
  const dialog = useDialog();
  const { alert, ask } = dialog;

  const syncNotes = () =>
    syncNotesWithConfirm(dialog, async () => {
      await desk.auth.setNoteSyncConsent(true);
      // Otherwise the settings page would still show it as off.
      setSettingValue('note.sync.consent', '1');
    });

  /**
   * Asks which version to keep of each person that differs. Without a choice, a sync changes
   * neither.
   */
  async function settleDifferences(): Promise<SettledDifference[]> {
    const differences = await desk.auth.comparePersons();
    if (differences.length === 0) return [];
    const settled = await ask<SettledDifference[]>((answer) => (
      <DifferencesBox differences={differences} onAnswer={answer} />
    ));
    return settled ?? [];
  }

  async function push(): Promise<string> {
    const result = await desk.auth.syncPush(await settleDifferences());
    return uploadResultText(result, await syncNotes());
  }

  async function pull(): Promise<string> {
    const result = await desk.auth.syncPull(await settleDifferences());
    const { total, imported, skipped } = result;
    if (total === 0) return '服务器上暂无命盘数据';
    return [
      `拉取成功：新增 ${imported} 条，跳过 ${skipped} 条（本地已存在）`,
      ...differingLine(result),
      await syncNotes(),
    ].join('\n');
  }

  async function run(kind: 'push' | 'pull', work: () => Promise<string>, failed: string) {
    if (!user) {
      await alert('请先登录（点击左侧菜单底部账号入口登录）');
      setShowLogin(true);
      return;
    }
    setRunning(kind);
    let isSignedOut = false;
    const told = await work().catch((error: unknown) => {
      isSignedOut = needsLogin(error);
      return `${failed}：${errMsg(error)}`;
    });
    setRunning(null);
    await alert(told);
    if (isSignedOut) setShowLogin(true);
  }

  return (
    <>
      <button
        type="button"
        className="btn btn-bare sync-button"
        disabled={running !== null || !isUserKnown}
        onClick={() => void run('push', push, '上传失败')}
      >
        {running === 'push' ? '上传中…' : '上传'}
      </button>
      <button
        type="button"
        className="btn btn-bare sync-button"
        disabled={running !== null || !isUserKnown}
        onClick={() => void run('pull', pull, '拉取失败')}
      >
        {running === 'pull' ? '拉取中…' : '下拉'}
      </button>
    </>
  );
}
