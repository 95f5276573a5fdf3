/*
 * Declares the clipboard request that pages can make; its text may be absent or null.
 */
import { request } from '../declare';
import type { OkResult } from '../results';

export const clipboard = {
  writeText: request<[text?: string | null], OkResult>(),
};
