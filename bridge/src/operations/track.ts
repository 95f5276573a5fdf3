import { message } from '../declare';

/** Identifiers, choices and counts for the usage figures, never text that the user has written. */
type UsageParams = Record<string, string | number | boolean | undefined>;

export const track = {
  event: message<[name: string, params?: UsageParams]>(),
};
