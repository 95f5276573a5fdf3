import type { ServiceCall } from '@vondrel/bridge';
import { exchange } from './exchange';
import type { ExchangeOptions } from './exchange';
import { readLocalUser } from './localUser';

/** The usual way to the online service: in the name of whoever is signed in. */
export async function request<Input, Reply>(
  call: ServiceCall<Input, Reply>,
  input: Input,
  options: ExchangeOptions = {},
): Promise<Reply> {
  const token = options.token ?? (await readLocalUser())?.token;
  return exchange(call, input, { ...options, token }, { withMethod: true });
}
