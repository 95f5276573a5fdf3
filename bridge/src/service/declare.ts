import type { RequestOperation } from '../declare';

/** Method and path; `{name}` in the path stands for that member of the input. */
export type Route = `${'GET' | 'POST' | 'DELETE'} /${string}`;

/**
 * One request of the online service. The input travels in the query of a GET and as the JSON body of
 * a POST; an input without value sends no body.
 */
export interface ServiceCall<Input, Reply> {
  route: Route;
  /** How long the client waits when it is not the usual time. */
  timeoutMs?: number;
  /** Never set: carries both types. */
  types?: [input: Input, reply: Reply];
}

/** A request that only the main process sends. */
export function serviceCall<Input, Reply>(route: Route): ServiceCall<Input, Reply> {
  return { route };
}

/** An operation of `desk` that the online service answers as it stands. */
export type OnlineOperation<Args extends unknown[], Input, Reply> = ServiceCall<Input, Reply> &
  RequestOperation<Args, Reply, [Input]>;

/**
 * `online('GET /study/consultation/detail', (consultNo: string) => ({ consultNo }))` takes what the
 * page passes and gives the input; `.answers<ConsultDetail>()` says what comes back.
 */
export function online<Args extends unknown[] = [], Input = undefined>(
  route: Route,
  inputOf?: (...args: Args) => Input,
  timeoutMs?: number,
) {
  const shape = (...args: Args): [Input] => [inputOf?.(...args) as Input];
  return {
    answers: <Reply>(): OnlineOperation<Args, Input, Reply> => ({
      kind: 'request',
      route,
      timeoutMs,
      shape,
    }),
  };
}

/** What a form with one part named "file" brings. */
export interface FormFile {
  file: { name: string; type: string; bytes: Uint8Array };
}

/** For lists that come in pages. */
export const paged = (page = 1, pageSize = 20) => ({ page, pageSize });
