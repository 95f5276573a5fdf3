import type { RequestOperation } from '../declare';
import type { Form } from '../forms';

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
  /** The main process checks each reply with it. */
  reply: Form<Reply>;
  /** Never set: carries the type of the input. */
  input?: [Input];
}

/** A request that only the main process sends. */
export const serviceCall = <Input = undefined>(route: Route) => ({
  answers: <Reply>(reply: Form<Reply>): ServiceCall<Input, Reply> => ({ route, reply }),
});

/**
 * An operation of `desk` that is passed on to the online service. The page gets the reply in its
 * declared form.
 */
export type OnlineOperation<Args extends unknown[], Input, Reply> = ServiceCall<Input, Reply> &
  RequestOperation<Args, Reply, [Input]>;

/**
 * `online('GET /study/consultation/detail', (consultNo: string) => ({ consultNo }))` turns the
 * page's arguments into the input of the request. `.answers(consultDetail)` sets the form of the
 * reply.
 */
export function online<Args extends unknown[] = [], Input = undefined>(
  route: Route,
  inputOf?: (...args: Args) => Input,
  timeoutMs?: number,
) {
  const shape = (...args: Args): [Input] => [inputOf?.(...args) as Input];
  return {
    answers: <Reply>(reply: Form<Reply>): OnlineOperation<Args, Input, Reply> => ({
      kind: 'request',
      route,
      timeoutMs,
      shape,
      reply,
    }),
  };
}

/** The input of a request that sends a form with one part named "file". */
export interface FormFile {
  file: { name: string; type: string; bytes: Uint8Array };
}

/** The input for lists that are requested page by page. */
export const paged = (page = 1, pageSize = 20) => ({ page, pageSize });
