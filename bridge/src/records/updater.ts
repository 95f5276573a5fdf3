interface CheckStep {
  /** Whether it belongs to a check that the user asked for. */
  manual: boolean;
  currentVersion: string;
}

/** A step of an update, which is reported to every window. */
export type UpdateEvent =
  | ({ type: 'checking'; result: 'checking' } & CheckStep)
  | ({
      type: 'available';
      result: 'available';
      version: string;
      /** Plain text. */
      releaseNotes?: string;
      /** The address from which the user can download the version to install it by hand. */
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
      /**
       * The address of the version that was found; missing if its file does not match the signed
       * feed.
       */
      downloadUrl?: string;
    } & CheckStep);
