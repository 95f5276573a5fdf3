import type { ServiceCall } from '@vondrel/bridge';
import { assertActing } from './account';
import { exchange } from './exchange';
import type { ExchangeOptions } from './exchange';
import { readLocalUser } from './localUser';

/**
 * Sends a request to the online service with the login of the current user, if there is one. It is
 * refused if it belongs to an action of another account.
 */
export async function request<Input, Reply>(
  call: ServiceCall<Input, Reply>,
  input: Input,
  options: ExchangeOptions = {},
): Promise<Reply> {
  const user = options.token ? undefined : await readLocalUser();
  assertActing(user);
  const token = options.token ?? user?.token;
  return exchange(call, input, { ...options, token }, { withMethod: true });
}
