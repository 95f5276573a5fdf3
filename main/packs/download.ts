/*
 * Downloads a pack, checks it against the manifest and installs it, with progress reports on the
 * way. `downloadPack` keeps one run per pack in `running`; later calls join it and `stopDownload`
 * aborts it. Within a run, `download` repeats `receiveRight` and `installPack` until they succeed,
 * the failure is a `DownloadError`, or the attempts are used up. Callers then get an error worded
 * for display.
 */
import { mkdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { errMsg } from '@vondrel/bridge';
import type { InstalledPack, PackMeta, PackProgress, PackStage } from '@vondrel/bridge';
import { messageOf } from '../lib/failures';
import { currentApiEnv } from '../online/environment';
import { assertSafeFileName } from './content';
import { DownloadError, DownloadStoppedError } from './downloadErrors';
import { fileMd5, installPack } from './install';
import { kbPackDir } from './installed';
import { tellProgress } from './progress';
import { receiveFile } from './receiveFile';
import { forgetSilentFailure } from './silentFailures';
import { fetchManifest, packUrl } from './source';

/**
 * Counts all attempts, the first one included.
 */
const MAX_RETRY = 3;

interface Run {
  done: Promise<InstalledPack>;
  stop: AbortController;
  silent: boolean;
}

/**
 * By pack id; an entry is removed as soon as its run has succeeded or failed.
 */
const running = new Map<string, Run>();

/** Downloads and installs a pack. Further calls for the same pack join the running download. */
export function downloadPack(
  packId: string,
  { silent }: { silent?: boolean } = {},
): Promise<InstalledPack> {
  const earlier = running.get(packId);
  if (earlier) {
    // A run stays silent only while each of its callers wants that. `tell` reads the value at
    // every report, so a change applies from the next one.
    earlier.silent &&= silent === true;
    return earlier.done;
  }
  const run = { stop: new AbortController(), silent: silent === true } as Run;
  running.set(packId, run);
  run.done = download(packId, run)
    .catch(failInWords)
    .finally(() => running.delete(packId));
  return run.done;
}

/** Stops a download and resolves when it writes no more files. */
export async function stopDownload(packId: string): Promise<void> {
  const run = running.get(packId);
  run?.stop.abort(new DownloadStoppedError());
  // A failure matters only to those who asked for the download; here it just marks the end.
  // Without a run, nothing happens.
  await run?.done.catch(() => {});
}

async function download(packId: string, run: Run): Promise<InstalledPack> {
  const folder = kbPackDir(packId);
  const { packages } = await fetchManifest(currentApiEnv());
  const meta = packages.find(({ id }) => id === packId);
  if (!meta) throw new Error(`知识包不存在: ${packId}`);
  assertSafeFileName(meta.fileName);
  await mkdir(folder, { recursive: true });

  // The leading dot makes `findPacks` pass over an unfinished file. The fixed name lets a later
  // attempt continue it.
  const part = join(folder, `.${meta.fileName}.part`);
  const { signal } = run.stop;
  const tell: Tell = (stage, more) => {
    // From stage 2 on the whole file has arrived; `more` is spread last and can still override
    // these values.
    const whole = stage > 1 ? { percent: 100, transferred: meta.size } : {};
    const start = { packId, percent: 0, transferred: 0, total: meta.size };
    tellProgress({ ...start, ...whole, stage, silent: run.silent, ...more });
  };
  tell(0);
  for (let attempt = 1; ; attempt++) {
    try {
      await receiveRight(meta, part, signal, tell);
      const record = await installPack(meta, part);
      forgetSilentFailure(packId);
      tell(3);
      return record;
    } catch (error) {
      // After a stop, the interrupted step may throw some other error. The signal's reason
      // replaces it, so that the stop counts as final.
      const failure: unknown = signal.aborted ? signal.reason : error;
      const isFinal = failure instanceof DownloadError;
      const next = isFinal ? '，不再重试' : '';
      console.warn(`[kbpack] ${packId} 第 ${attempt} 次下载失败${next}：`, failure);
      // The part stays on disk here, for the next attempt to continue; it is removed only when the
      // run gives up.
      if (!isFinal && attempt < MAX_RETRY) continue;
      await rm(part, { force: true });
      tell(-1, { error: sentenceOf(failure), errorKind: isFinal ? failure.kind : 'network' });
      throw failure;
    }
  }
}

type Tell = (stage: PackStage, more?: Partial<PackProgress>) => void;

/** Downloads the file that the manifest announces and checks its MD5 sum. */
async function receiveRight(
  meta: PackMeta,
  part: string,
  signal: AbortSignal,
  tell: Tell,
): Promise<void> {
  const { size } = meta;
  const onReceived = (transferred: number) => {
    // Stays at 99 until the file is checked, even if more than the announced bytes arrive: 1020 of
    // 1000 would give 102. A size of 0 would divide by zero.
    const percent = size > 0 ? Math.min(99, Math.floor((transferred * 100) / size)) : 0;
    tell(1, { percent, transferred });
  };
  const receive = async () => {
    const url = packUrl(currentApiEnv(), meta);
    const isResumed = await receiveFile({ url, part, size, signal, onReceived });
    tell(2);
    const md5 = await fileMd5(part);
    // A stop during the MD5 calculation takes effect here, before the file can be installed.
    signal.throwIfAborted();
    if (md5 === meta.md5.toLowerCase()) return undefined;
    await rm(part, { force: true });
    return { md5, isResumed };
  };
  let wrong = await receive();
  // The beginning of a resumed download may come from an earlier file of the pack.
  if (wrong?.isResumed) wrong = await receive();
  if (!wrong) return;
  const sums = `清单 ${meta.md5.slice(0, 8)}… / 实际 ${wrong.md5.slice(0, 8)}…`;
  throw new DownloadError(
    `内容包校验失败：服务器文件与清单不一致（${sums}）——通常是清单已更新、包文件还没有重新上传，请稍后再试`,
    'verify',
  );
}

const sentenceOf = (failure: unknown) => errMsg(messageOf(failure));

/** Throws an error with a message that pages and the list of AI materials can show. */
function failInWords(failure: unknown): never {
  // Passed on unchanged, so that callers can still recognise a stop by its class.
  if (failure instanceof DownloadStoppedError) throw failure;
  throw new Error(sentenceOf(failure), { cause: failure });
}
