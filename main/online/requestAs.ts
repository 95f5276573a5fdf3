import type { ServiceCall } from '@vondrel/bridge';
import { exchange } from './exchange';
import type { ExchangeOptions } from './exchange';

/**
 * For callers that pass the login themselves: signing in and out, and the sync, which must stay with
 * one account. `request` would read the stored login, and that also refreshes the user's data.
 */
export function requestAs<Input, Reply>(
  call: ServiceCall<Input, Reply>,
  input: Input,
  options: ExchangeOptions = {},
): Promise<Reply> {
  return exchange(call, input, options);
}
