import type { Refusal } from '../results';

/** A notice of the service for everybody. */
export interface ServerTip {
  id: number;
  title: string;
  content: string;
}

export type DismissAnswer = { ok: true } | (Refusal & { needLogin?: true });
