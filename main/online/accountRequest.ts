import type { ServiceCall } from '@vondrel/bridge';
import { exchange } from './exchange';
import type { ExchangeOptions } from './exchange';

/**
 * For requests about the login itself. The caller passes the token: `request` would also refresh
 * the user's data, which is such a request again.
 */
export function request<Input, Reply>(
  call: ServiceCall<Input, Reply>,
  input: Input,
  options: ExchangeOptions = {},
): Promise<Reply> {
  return exchange(call, input, options);
}
