import type { OkResult, UpdateEvent } from '@vondrel/bridge';
import type { Shell } from '@vondrel/shell';
import { messageOf, sentenceOf } from '../lib/failures';
import { push } from '../windows/push';
import { bringVersion } from './bringVersion';
import { pickManualDownloadUrl } from './downloadLink';
import { fetchRelease } from './feed';
import type { Release } from './feed';
import { feedConfigFile, readFeedConfig } from './feedConfig';
import { createManualFlag, decideAutoCheckRetry } from './manualFlag';
import { notePendingInstall } from './pendingInstall';
import { ForeignArchiveError } from './receiveArchive';
import { isNewer, openVersions } from './versions';

const FIRST_CHECK_MS = 5000;

const NOT_CONFIGURED = '此版本没有配置更新地址';
const SWITCHED_OFF = '当前环境未启用更新检查（开发模式且未配置 dev-app-update.yml）';

export type Updater = ReturnType<typeof initUpdater>;

/** Finds new versions, downloads them and prepares them for the next start. */
export function initUpdater({ app, dialogs, windows }: Pick<Shell, 'app' | 'dialogs' | 'windows'>) {
  const versions = openVersions(app.paths.userData);
  const manual = createManualFlag();
  let found: (Release & { base: string; link: string | undefined }) | undefined;
  let checking: Promise<void> | undefined;
  let downloading: Promise<void> | undefined;
  let isRetryUsed = false;
  let hasBrought = false;

  function tell(event: UpdateEvent): void {
    for (const window of windows.list()) push(window, 'updater.onEvent', event);
  }

  /** Reports a failure to the pages and throws it. */
  function fail(failure: unknown): never {
    const isManual = manual.consume();
    console.error('[updater]', failure);
    const message = reasonOf(failure);
    if (found && failure instanceof ForeignArchiveError) found.link = undefined;
    tell({
      type: 'error',
      result: 'error',
      message,
      downloadUrl: found?.link,
      manual: isManual,
      currentVersion: app.version,
    });
    scheduleAutoCheckRetry(isManual);
    throw new Error(message, { cause: failure });
  }

  function scheduleAutoCheckRetry(isManual: boolean): void {
    const delay = decideAutoCheckRetry(isManual, isRetryUsed);
    if (delay === undefined) return;
    isRetryUsed = true;
    setTimeout(() => {
      console.log('[updater] 自动检查失败，30 分钟后重试一次（仅此一次）');
      check().catch((failure: unknown) =>
        console.error('[updater] 重试检查更新仍失败（不再重试）:', failure),
      );
    }, delay).unref();
  }

  /** A call during a check waits for that check. */
  function check(): Promise<void> {
    checking ??= runCheck().finally(() => (checking = undefined));
    return checking;
  }

  async function runCheck(): Promise<void> {
    const config = readFeedConfig(feedConfigFile(app));
    const currentVersion = app.version;
    if (!config) {
      const message = app.packaged ? NOT_CONFIGURED : SWITCHED_OFF;
      if (manual.consume())
        tell({ type: 'error', result: 'error', message, manual: true, currentVersion });
      return;
    }
    tell({ type: 'checking', result: 'checking', manual: manual.peek(), currentVersion });
    const release = await fetchRelease(config.base, config.publicKey).catch(fail);
    const { version, notes, files } = release;
    const isManual = manual.consume();
    if (!isNewer(version, currentVersion)) {
      tell({ type: 'not-available', result: 'latest', manual: isManual, currentVersion });
      return;
    }
    const link = pickManualDownloadUrl(files, config.base);
    found = { ...release, base: config.base, link };
    tell({
      type: 'available',
      result: 'available',
      version,
      releaseNotes: plainText(notes),
      downloadUrl: link,
      manual: isManual,
      currentVersion,
    });
    // A version that failed to start would be downloaded again at each start. The user can still
    // ask for it.
    if (!versions.hasFailed(version)) downloadUpdate().catch(() => {});
  }

  function downloadUpdate(): Promise<void> {
    downloading ??= bring()
      .catch(fail)
      .finally(() => (downloading = undefined));
    return downloading;
  }

  async function bring(): Promise<void> {
    if (!found) throw new Error('还没有发现新版本，请先检查更新');
    const { version, base } = found;
    await bringVersion(found, base, versions, (step) => tell({ type: 'progress', ...step }));
    // In development the next start runs the same checkout again, not the update.
    if (app.packaged) notePendingInstall(app.paths.userData, version);
    hasBrought = true;
    tell({ type: 'downloaded', version });
  }

  async function checkForUpdatesManually(): Promise<void> {
    manual.begin();
    await check();
  }

  function startAutoCheck(delay = FIRST_CHECK_MS): void {
    if (!readFeedConfig(feedConfigFile(app))) return;
    setTimeout(() => {
      check().catch((failure: unknown) => console.error('[updater] 检查更新失败:', failure));
    }, delay).unref();
  }

  async function openDownloadUrl(): Promise<OkResult<{ url: string }>> {
    const url = found?.link;
    const error = url ? await whyNotOpened(url) : '没有拿到下载地址（尚未发现新版本）';
    if (url && !error) return { ok: true, url };
    console.error('[updater] 打开下载页失败:', error);
    return { ok: false, error: error ?? '' };
  }

  async function whyNotOpened(url: string): Promise<string | undefined> {
    try {
      return (await dialogs.openOutside(url)) ? undefined : `打开下载页失败：${url}`;
    } catch (failure) {
      return `打开下载页失败：${messageOf(failure)}`;
    }
  }

  /** Called when the page in this version's window has started. */
  function noteWindow(): void {
    if (!app.packaged) return;
    versions
      .noteWindow(app.version)
      .catch((failure: unknown) => console.error('[updater] 旧版本未能清理:', failure));
  }

  const quitAndInstall = () => app.restart();

  return {
    checkForUpdatesManually,
    downloadUpdate,
    hasFound: () => found !== undefined,
    /** Whether this run has downloaded an update. */
    hasBrought: () => hasBrought,
    noteWindow,
    openDownloadUrl,
    quitAndInstall,
    startAutoCheck,
  };
}

const BROKEN = '与更新服务器的连接中断了，请确认网络可用后重试';
/** A wrong date, a proxy or the login page of a network can also be the cause. */
const DISTRUSTED = '更新服务器的安全证书没有通过验证，请检查电脑的日期、时间和网络代理';

/** `fetch` gives the actual reason only in the `cause` of its error. */
function reasonOf(failure: unknown): string {
  const sentence = sentenceOf(failure);
  if (sentence || !(failure instanceof Error)) return sentence ?? String(failure);
  const { message = '', code = '' } = Object(failure.cause) as { message?: string; code?: string };
  // The connection broke within the reply, or before it.
  if (failure.message === 'terminated' || code === 'UND_ERR_SOCKET') return BROKEN;
  if (failure.message !== 'fetch failed') return failure.message;
  if (/CERT|SIGNATURE|^ERR_(TLS|SSL)|^EPROTO$/.test(code)) return DISTRUSTED;
  return message || code || failure.message;
}

function plainText(notes: string): string | undefined {
  const text = notes.replace(/<[^>]*>/g, '').replaceAll('&nbsp;', ' ');
  return text.trim() || undefined;
}
