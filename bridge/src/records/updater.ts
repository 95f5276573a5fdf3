interface CheckStep {
  /** Whether it belongs to a check that the user asked for. */
  manual: boolean;
  currentVersion: string;
}

/** Each step of an update, as every window hears of it. */
export type UpdateEvent =
  | ({ type: 'checking'; result: 'checking' } & CheckStep)
  | ({
      type: 'available';
      result: 'available';
      version: string;
      /** Plain text. */
      releaseNotes?: string;
      /** What a browser fetches for installing by hand. */
      downloadUrl?: string;
    } & CheckStep)
  | ({ type: 'not-available'; result: 'latest' } & CheckStep)
  | {
      type: 'progress';
      /** 0 to 100, with one decimal. */
      percent: number;
      transferred: number;
      total: number;
      bytesPerSecond: number;
    }
  | { type: 'downloaded'; version: string }
  | ({
      type: 'error';
      result: 'error';
      message: string;
      /** Of the version that was found; missing when its file is not what the maker signed. */
      downloadUrl?: string;
    } & CheckStep);
