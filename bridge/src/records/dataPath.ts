export interface DataPathAnswer {
  /** The open database file, or the empty text. */
  path: string;
  /** Whether the user has chosen where the file lies. */
  configured: boolean;
}

export type ChooseDataPathAnswer =
  | { canceled: true }
  | { canceled: false; ok: true; path: string }
  | { canceled: false; ok: false; error: string };

export type ResetDataPathAnswer =
  | { ok: true; path: string }
  | { ok: false; path: ''; error: string };
