import type { FortuneRequest, RelayRequest } from '../records/ai';
import { serviceCall } from './declare';

/** The answer is a stream of events, which are those of `AiStreamEvent`. */
export type EventStream = never;

/** A product of the catalogue that the user owns. */
export interface OwnedAsset {
  assetId: string;
  /** ENTRY, BOOK or SKILL. */
  assetType: string;
  name: string;
}

export interface SkillBundle {
  version: string;
  /** Paths are relative to the skill's own folder. */
  files: { path: string; content: string }[];
  fileCount: number;
  totalBytes: number;
}

export const ai = {
  chat: serviceCall<RelayRequest, EventStream>('POST /user/ai/chat'),
  chart: serviceCall<FortuneRequest, EventStream>('POST /user/fortune/analyze/stream'),
  synastry: serviceCall<FortuneRequest, EventStream>('POST /user/fortune/synastry/analyze/stream'),
  ownedAssets: serviceCall<undefined, OwnedAsset[]>('GET /user/asset/owned'),
  skillBundle: serviceCall<{ skillId: string }, SkillBundle>('GET /user/skill/{skillId}/bundle'),
};
