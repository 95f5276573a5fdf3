import { type Formed, anything, id, optional, record, text } from '../forms';

/** What every JSON reply of the service consists of. */
export type ApiEnvelope = Formed<typeof envelope>;

export const envelope = record({
  code: id,
  /** Shown to the user. */
  msg: optional(text),
  data: anything,
});
