/*
 * Declares the requests for stored settings, which become members of `db`.
 */
import { request } from '../declare';
import type { Maybe } from '../results';

/**
 * Values are texts, so callers convert numbers and flags themselves.
 */
export const settings = {
  getSetting: request<[key: string], Maybe<string>>(),
  setSetting: request<[key: string, value: string], void>(),
  getAllSettings: request<[], Record<string, string>>(),
};
