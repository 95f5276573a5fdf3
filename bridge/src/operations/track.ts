import { message } from '../declare';

/** What the usage figures are told: identifiers, choices and counts, never a text of the user. */
type UsageParams = Record<string, string | number | boolean | undefined>;

export const track = {
  event: message<[name: string, params?: UsageParams]>(),
};
