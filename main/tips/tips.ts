import { service } from '@vondrel/bridge';
import type { DismissAnswer, ServerTip, ServiceCall } from '@vondrel/bridge';
import { messageOf } from '../lib/failures';
import type { HandlersOf } from '../lib/handlersOf';
import { isNeedLoginError } from '../online/envelope';
import { exchange } from '../online/exchange';
import { readLocalUser } from '../online/localUser';

function request<Input, Reply>(call: ServiceCall<Input, Reply>, input: Input, token?: string) {
  return exchange(call, input, { token }, { excerpt: 200, plainTimeout: true });
}

async function fetchTips(): Promise<ServerTip[]> {
  try {
    const reply = await request(service.tips.list, {});
    const { list, data } = Object(reply) as { list?: unknown; data?: unknown };
    const tips = [reply, list, data].find(Array.isArray) ?? [];
    return tips.filter((tip) => typeof Object(tip).id === 'number') as ServerTip[];
  } catch {
    // Notices aren't important enough to bother the user with an error.
    return [];
  }
}

/** The service stores this for the user, so it needs the login. */
async function dismissTip(id: number): Promise<DismissAnswer> {
  const user = await readLocalUser();
  try {
    await request(service.tips.dismiss, { id }, user?.token);
    return { ok: true };
  } catch (error) {
    const refusal = { ok: false, error: messageOf(error) } as const;
    return isNeedLoginError(error) ? { ...refusal, needLogin: true } : refusal;
  }
}

export const tipsHandlers: HandlersOf<'tips'> = { list: fetchTips, dismiss: dismissTip };
