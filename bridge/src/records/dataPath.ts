export interface DataPathAnswer {
  /** The open database file, or the empty text. */
  path: string;
  /** Whether the user chose a place for it. */
  configured: boolean;
}

/** What a database file allows that its new user has not agreed to. */
export interface ArchivePermissions {
  /** Questions to the AI go there. */
  provider?: { name: string; baseUrl: string };
  /** Notes go to the account. */
  syncsNotes: boolean;
  /** Notes may go along with questions. */
  sendsNotes: boolean;
}

export type ChooseDataPathAnswer =
  | { canceled: true }
  | {
      canceled: false;
      ok: true;
      path: string;
      /** Switched off until `allowPermissions`. */
      permissions?: ArchivePermissions;
    }
  | { canceled: false; ok: false; error: string };

export type ResetDataPathAnswer =
  | { ok: true; path: string }
  | { ok: false; path: ''; error: string };
