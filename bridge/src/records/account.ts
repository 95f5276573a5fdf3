export interface LocalUser {
  uid: string;
  /** With its middle digits masked. */
  phone: string;
  nickname: string;
  avatarUrl: string;
  token: string;
}
