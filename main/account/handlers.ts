import type { HandlersOf } from '../registry/bind';
import { aesGcmDecrypt, aesGcmEncrypt } from './appDataCipher';

// Nobody can sign in yet.
export const authHandlers: HandlersOf<'auth'> = { readLocal: () => null };

export const cryptoHandlers: HandlersOf<'crypto'> = {
  encrypt: aesGcmEncrypt,
  decrypt: aesGcmDecrypt,
};
