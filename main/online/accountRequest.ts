import type { ServiceCall } from '@vondrel/bridge';
import { exchange } from './exchange';
import type { ExchangeOptions } from './exchange';

/**
 * For requests about the login itself: the caller says which token goes along, and nothing else is
 * sent because of it.
 */
export function request<Input, Reply>(
  call: ServiceCall<Input, Reply>,
  input: Input,
  options: ExchangeOptions = {},
): Promise<Reply> {
  return exchange(call, input, options);
}
