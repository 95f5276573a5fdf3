import type { ServiceCall } from '@vondrel/bridge';
import { exchange } from './exchange';
import type { ExchangeOptions } from './exchange';
import { readLocalUser } from './localUser';

/** Sends a request to the online service with the login of the current user, if there is one. */
export async function request<Input, Reply>(
  call: ServiceCall<Input, Reply>,
  input: Input,
  options: ExchangeOptions = {},
): Promise<Reply> {
  const token = options.token ?? (await readLocalUser())?.token;
  return exchange(call, input, { ...options, token }, { withMethod: true });
}
