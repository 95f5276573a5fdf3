/*
 * Lists the packs that have a recorded download error, each with a way to retry or to dismiss it,
 * and draws nothing when there are none. Errors, progress and both actions come from the shared
 * downloads object, so a retry started elsewhere shows here too.
 */
import { WarningIcon } from '../../ui/icons';
import type { Downloads } from './useDownloads';

interface FailureBarProps {
  downloads: Downloads;
  nameOfPack: (packId: string) => string;
}

/** Packs whose last download failed, including downloads that the user didn't start. */
export function FailureBar({ downloads, nameOfPack }: FailureBarProps) {
  const { packErrors, percents, busyPack, handleDownload, dismiss } = downloads;
  if (packErrors.size === 0) return null;
  return (
    <ul className="kb-failures" role="status">
      {[...packErrors].map(([packId, text]) => {
        // A known percentage turns the retry link into progress, 0 included. Only work on this
        // same pack disables the link, whereas DownloadButton is disabled while any pack is busy.
        const percent = percents[packId];
        return (
          <li key={packId}>
            <p className="selectable">
              <WarningIcon /> {nameOfPack(packId)} 内容包更新失败：{text}
            </p>
            <button
              type="button"
              className="link"
              disabled={busyPack === packId || percent !== undefined}
              onClick={() => void handleDownload(packId)}
            >
              {percent === undefined ? '重试' : `重试中 ${percent}%`}
            </button>
            <button type="button" className="link" onClick={() => dismiss(packId)}>
              忽略
            </button>
          </li>
        );
      })}
    </ul>
  );
}
