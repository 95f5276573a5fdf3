/*
 * Syncs the notes behind two questions: first the consent, then the counts that a preflight
 * predicts. A refusal or an error also ends in a text, so the caller can append the answer to its
 * own result.
 */
import { errMsg } from '@vondrel/bridge';
import type { NoteSyncCounts } from '@vondrel/bridge';
import type { DialogService } from '../../../ui/dialogQueue';

const CONSENT = `批注云同步会把本机全部批注（含历史批注）上传到服务器，用于手机端 / 多机同步。
批注是私密文字：只有在您确认后才会同步；不开启时批注仍完整保存在本机。

是否开启批注云同步？`;

/**
 * Synchronises the notes with the user's consent, after telling what it will do. Never fails; the
 * answer is one line for the user.
 */
export async function syncNotesWithConfirm(
  confirm: DialogService['confirm'],
  grant: () => Promise<void>,
): Promise<string> {
  try {
    let { needConsent, counts } = await desk.auth.noteSyncPreflight();
    if (needConsent && (await confirm(CONSENT, '批注云同步'))) {
      await grant();
      // Reads both values again, because `needConsent` must have turned false or the sync ends
      // below.
      ({ needConsent, counts } = await desk.auth.noteSyncPreflight());
    }
    if (needConsent) return '批注：未开启云同步（本次仅同步命盘）';

    const { uploaded, downloaded, overwritten, skipped } = counts;
    // Skipped notes alone need no run: counts of 0, 0, 0 and 12 skipped return here without a
    // question.
    if (uploaded + downloaded + overwritten === 0) return `批注：已是最新（跳过 ${skipped} 条）`;
    const loss =
      overwritten > 0
        ? `\n其中 ${overwritten} 条两端都改过，将以更新时间较新的为准，被覆盖的旧内容无法恢复。`
        : '';
    const question = `批注同步将：${countsText(counts)}。${loss}\n\n开始同步？`;
    if (!(await confirm(question, '批注同步'))) return '批注：已取消（本次仅同步命盘）';
    return `批注：${countsText(await desk.auth.noteSyncRun())}`;
  } catch (error) {
    return `批注同步失败：${errMsg(error)}（命盘同步不受影响）`;
  }
}

const countsText = ({ uploaded, downloaded, overwritten, skipped }: NoteSyncCounts) =>
  `上传 ${uploaded} 条、下载 ${downloaded} 条、覆盖 ${overwritten} 条、跳过 ${skipped} 条`;
