/** The signed-in user. */
export interface LocalUser {
  uid: string;
  /** With its middle digits masked. */
  phone: string;
  nickname: string;
  avatarUrl: string;
  /** Empty in pages: the login stays in the main process. */
  token: string;
}

export type ChosenAvatar =
  | { canceled: true }
  | { canceled: false; error: string }
  /** `preview` is a data address. */
  | { canceled: false; path: string; preview: string; error?: undefined };
