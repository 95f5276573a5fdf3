import type { RequestOperation } from '../declare';

/** Method and path; `{name}` in the path stands for that member of the input. */
export type Route = `${'GET' | 'POST' | 'DELETE'} /${string}`;

/**
 * One request of the online service. The input is sent in the query of a GET and as the JSON body
 * of a POST. Without an input no body is sent.
 */
export interface ServiceCall<Input, Reply> {
  route: Route;
  /** How long the client waits, if not the usual time. */
  timeoutMs?: number;
  /** Never set: carries both types. */
  types?: [input: Input, reply: Reply];
}

/** A request that only the main process sends. */
export function serviceCall<Input, Reply>(route: Route): ServiceCall<Input, Reply> {
  return { route };
}

/**
 * An operation of `desk` that is passed on to the online service, whose reply the page gets
 * unchanged.
 */
export type OnlineOperation<Args extends unknown[], Input, Reply> = ServiceCall<Input, Reply> &
  RequestOperation<Args, Reply, [Input]>;

/**
 * `online('GET /study/consultation/detail', (consultNo: string) => ({ consultNo }))` turns the
 * page's arguments into the input of the request. `.answers<ConsultDetail>()` sets the type of the
 * reply.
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

/** The input of a request that sends a form with one part named "file". */
export interface FormFile {
  file: { name: string; type: string; bytes: Uint8Array };
}

/** The input for lists that are requested page by page. */
export const paged = (page = 1, pageSize = 20) => ({ page, pageSize });
