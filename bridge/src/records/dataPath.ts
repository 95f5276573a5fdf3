export interface DataPathAnswer {
  /** The open database file, or the empty text. */
  path: string;
  /** Whether the user has chosen where the file lies. */
  configured: boolean;
}

/**
 * Settings in a newly chosen database file that send data out, and to which this user has not
 * agreed.
 */
export interface ArchivePermissions {
  /** Receives the questions to the AI. */
  provider?: { name: string; baseUrl: string };
  /** Notes are uploaded to the account. */
  syncsNotes: boolean;
  /** Notes may be sent along with questions. */
  sendsNotes: boolean;
}

export type ChooseDataPathAnswer =
  | { canceled: true }
  | {
      canceled: false;
      ok: true;
      path: string;
      /** These stay off until `allowPermissions` is called. */
      permissions?: ArchivePermissions;
    }
  | { canceled: false; ok: false; error: string };

export type ResetDataPathAnswer =
  | { ok: true; path: string }
  | { ok: false; path: ''; error: string };
