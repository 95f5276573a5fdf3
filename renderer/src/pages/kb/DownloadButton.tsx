/*
 * Draws a button that starts the download of one pack and, while a percentage is known for that
 * pack, shows it in place of the label.
 */
import type { Downloads } from './useDownloads';

interface DownloadButtonProps {
  packId: string;
  label: string;
  /** The text before the percentage. */
  progressLabel?: string;
  downloads: Downloads;
  className?: string;
}

/** Downloads a pack and shows the progress. */
export function DownloadButton(props: DownloadButtonProps) {
  const { packId, label, progressLabel = '下载', downloads, className = 'btn btn-primary' } = props;
  // A busyPack locks this button even when it is another pack.
  const { percents, busyPack, handleDownload } = downloads;
  // Compare with undefined and not by truthiness: a download at 0 has begun and must show "下载 0%".
  const percent = percents[packId];
  return (
    <button
      type="button"
      className={className}
      disabled={busyPack !== undefined || percent !== undefined}
      onClick={() => void handleDownload(packId)}
    >
      {percent === undefined ? label : `${progressLabel} ${percent}%`}
    </button>
  );
}
