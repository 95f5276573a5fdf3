/*
 * Renders an upload and a download button that share one running state, so neither can be started
 * while the other works. A click goes through `run`, which insists on a user, awaits `push` or
 * `pull` and shows the text they resolve to. Both compare the archive with the account first, have
 * `askBefore` put the open questions to the user, then transfer the persons and sync the notes
 * last. An undefined text means that the user backed out, so nothing is shown.
 */
import { errMsg } from '@vondrel/bridge';
import type { LocalUser, PersonComparison, SettledDifference } from '@vondrel/bridge';
import { useState } from 'react';
import { useActions, useApp } from '../../../app';
import { isServiceMissing } from '../../../app/isServiceMissing';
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
  const { alert, ask, confirm } = dialog;

  const syncNotes = () =>
    syncNotesWithConfirm(dialog, async () => {
      await desk.auth.setNoteSyncConsent(true);
      // Otherwise the settings page would still show it as off.
      setSettingValue('note.sync.consent', '1');
    });

  /**
   * Asks whether the archive may be synced with another account than before, and which version to
   * keep of each person that differs. Without a choice, a sync changes neither. Resolves to null if
   * the archive must not be synced.
   */
  async function askBefore(
    { uid }: LocalUser,
    { isOfOtherAccount, differences }: PersonComparison,
    question: string,
  ): Promise<SettledDifference[] | null> {
    // The archive is bound to the new account only after the user agrees, so a refusal leaves the
    // old binding in place.
    if (isOfOtherAccount) {
      if (!(await confirm(`这个档案库上次同步的是另一个账号。\n\n${question}`, '换了账号')))
        return null;
      await desk.auth.syncArchiveWith(uid);
    }
    // An empty list is truthy and lets the callers go on; only null stops them.
    if (differences.length === 0) return [];
    const settled = await ask<SettledDifference[]>((answer) => (
      <DifferencesBox differences={differences} onAnswer={answer} />
    ));
    // Closing the box without an answer doesn't cancel the sync, it just settles nothing.
    return settled ?? [];
  }

  async function push(to: LocalUser): Promise<string | undefined> {
    const found = await desk.auth.comparePersons();
    const question = `仍要把其中的命例上传到当前账号「${to.nickname}」吗？`;
    const missing = `在云端找不到这个档案库以前上传过的命例：可能已经清空，也可能暂时没有读到。\n\n${question}`;
    // Skipped for another account's archive, because `askBefore` then puts the same `question` and
    // the user would have to confirm twice.
    if (found.isEmptied && !found.isOfOtherAccount && !(await confirm(missing, '云端没有这些命例')))
      return undefined;
    const settled = await askBefore(to, found, question);
    if (!settled) return undefined;
    const result = await desk.auth.syncPush(settled, found.isEmptied);
    // The notes wait for the upload: if `syncPush` rejects, they aren't touched.
    return uploadResultText(result, await syncNotes());
  }

  async function pull(from: LocalUser): Promise<string | undefined> {
    // From then on, 上传 asks no more.
    const settled = await askBefore(
      from,
      await desk.auth.comparePersons(),
      `仍要把当前账号「${from.nickname}」的命例加进来吗？以后按「上传」，这里的命例也会存进这个账号。`,
    );
    if (!settled) return undefined;
    const result = await desk.auth.syncPull(settled);
    const { total, imported, skipped } = result;
    // Returns before the notes, so an empty server also means no note sync in this run.
    if (total === 0) return '服务器上暂无命盘数据';
    return [
      `拉取成功：新增 ${imported} 条，跳过 ${skipped} 条（本地已存在）`,
      ...differingLine(result),
      await syncNotes(),
    ].join('\n');
  }

  async function run(kind: 'push' | 'pull', work: typeof push, failed: string) {
    if (!user) {
      // The hint to log in is left out if the service is missing, but the login opens either way.
      if (!(await isServiceMissing())) await alert('请先登录（点击左侧菜单底部账号入口登录）');
      setShowLogin(true);
      return;
    }
    setRunning(kind);
    // Set inside the catch, because the promise itself passes on only the text.
    let isSignedOut = false;
    const told = await work(user).catch((error: unknown) => {
      isSignedOut = needsLogin(error);
      return `${failed}：${errMsg(error)}`;
    });
    // Frees the buttons before the alert, which waits for the user. The login follows once the
    // alert is closed.
    setRunning(null);
    if (told) await alert(told);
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
