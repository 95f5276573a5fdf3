import {
  type Form,
  type Formed,
  ifGiven,
  key,
  list,
  number,
  optional,
  record,
  rows,
  text,
  words,
} from '../forms';
import type { FortuneRequest, RelayRequest } from '../records/ai';
import { serviceCall } from './declare';

/** The answer is a stream of events, which are those of `AiStreamEvent`. */
const eventStream: Form<never> = () => {
  throw new Error('A stream is read as it arrives.');
};

/** A product of the catalogue that the user owns. */
const ownedAsset = record({
  assetId: key,
  /** ENTRY, BOOK or SKILL. */
  assetType: words,
  name: words,
});

export type SkillBundle = Formed<typeof skillBundle>;

const skillBundle = record({
  version: words,
  /** Paths are relative to the skill's own folder. */
  files: list(record({ path: key, content: ifGiven(text, '') })),
  fileCount: optional(number),
  totalBytes: optional(number),
});

export const ai = {
  chat: serviceCall<RelayRequest>('POST /user/ai/chat').answers(eventStream),
  chart: serviceCall<FortuneRequest>('POST /user/fortune/analyze/stream').answers(eventStream),
  synastry: serviceCall<FortuneRequest>('POST /user/fortune/synastry/analyze/stream').answers(
    eventStream,
  ),
  ownedAssets: serviceCall('GET /user/asset/owned').answers(rows(ownedAsset)),
  skillBundle: serviceCall<{ skillId: string }>('GET /user/skill/{skillId}/bundle').answers(
    skillBundle,
  ),
};
