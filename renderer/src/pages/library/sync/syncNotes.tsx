import { errMsg } from '@vondrel/bridge';
import type { EmptiedPerson, NoteSyncCounts, OutdatedNotes } from '@vondrel/bridge';
import { Choice } from '../../../ui/Choice';
import { confirmPresent } from '../../../ui/confirmPresent';
import type { DialogService } from '../../../ui/dialogQueue';

const CONSENT = `批注云同步会把本机全部批注（含历史批注）上传到服务器，用于手机端 / 多机同步。
批注是私密文字：只有在您确认后才会同步；不开启时批注仍完整保存在本机。

是否开启批注云同步？`;

const CANCELLED = '批注：已取消（本次仅同步命盘）';

/** What happens to notes of this computer that were changed or deleted elsewhere. */
type Decision = 'keep' | 'delete';

type Dialog = Pick<DialogService, 'ask' | 'confirm'>;

/**
 * Asks for consent, tells what the sync will do and runs it. Never rejects; resolves to a text that
 * tells the user the result.
 */
export async function syncNotesWithConfirm(
  { ask, confirm }: Dialog,
  grant: () => Promise<void>,
): Promise<string> {
  try {
    let found = await desk.auth.noteSyncPreflight();
    if (found.needConsent && (await confirm(CONSENT, '批注云同步'))) {
      await grant();
      found = await desk.auth.noteSyncPreflight();
    }
    if (found.needConsent) return '批注：未开启云同步（本次仅同步命盘）';

    const { outdated } = found;
    let decided: Decision | undefined;
    if (outdated.length > 0) {
      decided = await askAboutOutdated(ask, outdated);
      if (!decided) return CANCELLED;
      if (decided === 'keep') {
        await desk.auth.settleOutdated(outdated);
        found = await desk.auth.noteSyncPreflight();
      }
    }
    // Only after the last question, so that whoever cancels there is asked again next time.
    const giveUpOutdated = async () => {
      if (decided === 'delete') await desk.auth.settleOutdated([]);
    };

    const { counts, homeless } = found;
    const { uploaded, downloaded, overwritten, skipped } = counts;
    if (uploaded + downloaded + overwritten === 0) {
      await giveUpOutdated();
      return `批注：已是最新（跳过 ${skipped} 条）${homelessText(homeless)}`;
    }
    const readAgain = async () => questionOf((await desk.auth.noteSyncPreflight()).counts);
    const agrees = await confirmPresent(questionOf(counts), readAgain, (question) =>
      confirm(question, '批注同步'),
    );
    if (!agrees) return CANCELLED;

    await giveUpOutdated();
    const done = await desk.auth.noteSyncRun();
    const told = `批注：${countsText(done.counts)}`;
    if (done.emptied.length === 0) return told + homelessText(done.homeless);
    return `${told}\n${await settleEmptied(ask, done.emptied, decided)}`;
  } catch (error) {
    return `批注同步失败：${errMsg(error)}（命盘同步不受影响）`;
  }
}

/** Only the user knows whether a backup was put back to get these notes again. */
const askAboutOutdated = (ask: Dialog['ask'], outdated: OutdatedNotes[]) =>
  ask<Decision>((onAnswer) => (
    <Choice
      title="档案库比云端旧"
      onAnswer={onAnswer}
      choices={[
        { label: '都留下', value: 'keep' },
        { label: '以云端为准', value: 'delete', loses: true },
      ]}
    >
      这个档案库比上次同步时旧，可能是备份。{namesText(outdated)}
      的批注后来改过或删除了。这里的旧批注，要和云端的一起留下吗？
    </Choice>
  ));

/**
 * Only the user knows whether the notes were deleted one by one or together with their person.
 * `decided` is what the user has said about all outdated notes of this archive.
 */
async function settleEmptied(
  ask: Dialog['ask'],
  persons: EmptiedPerson[],
  decided: Decision | undefined,
): Promise<string> {
  const names = namesText(persons);
  const askAboutEmptied = () =>
    ask<Decision>((onAnswer) => (
      <Choice
        title="批注已在别处删除"
        onAnswer={onAnswer}
        choices={[
          { label: '保留', value: 'keep' },
          { label: '删除', value: 'delete', loses: true },
        ]}
      >
        {names}的批注在另一台电脑上全部删除了，也可能是那边删了整个命盘。本机的这些批注怎么办？
      </Choice>
    ));
  const answer = decided ?? (await askAboutEmptied());
  if (!answer) return `· ${names}的批注暂未改动，下次同步时再问`;
  await desk.auth.settleEmptied(persons, answer);
  if (answer === 'delete') return `· ${names}的批注已从本机删除`;
  await desk.auth.noteSyncRun();
  return `· ${names}的批注已保留，并重新上传`;
}

const MOST_NAMES = 5;

function namesText(persons: readonly (EmptiedPerson | OutdatedNotes)[]): string {
  const some = persons
    .slice(0, MOST_NAMES)
    .map(({ name, notes }) => `${name}（${notes.length} 条）`);
  return some.join('、') + (persons.length > MOST_NAMES ? `等 ${persons.length} 人` : '');
}

const homelessText = (count: number) => (count > 0 ? `；另有 ${count} 条批注的命盘不在本机` : '');

function questionOf(counts: NoteSyncCounts): string {
  const loss =
    counts.overwritten > 0
      ? `\n其中 ${counts.overwritten} 条两端都改过，将以更新时间较新的为准，被覆盖的旧内容无法恢复。`
      : '';
  return `批注同步将：${countsText(counts)}。${loss}\n\n开始同步？`;
}

const countsText = ({ uploaded, downloaded, overwritten, skipped }: NoteSyncCounts) =>
  `上传 ${uploaded} 条、下载 ${downloaded} 条、覆盖 ${overwritten} 条、跳过 ${skipped} 条`;
