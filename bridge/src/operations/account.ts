import { request } from '../declare';
import type { LocalUser } from '../records/account';

export const auth = {
  readLocal: request<[], LocalUser | null>(),
};

export const crypto = {
  encrypt: request<[plaintext: string], string>(),
  /** Fails when the payload does not verify. */
  decrypt: request<[payload: string], string>(),
};
