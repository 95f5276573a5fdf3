import { wholeText } from '../lib/replyText';
import { connectionFailure } from './connectionFailure';

/** In characters. One reply may hold all notes of an account. */
const LONGEST = 64 * 1024 * 1024;

/** What every JSON reply of the service consists of. */
export interface ApiEnvelope<Data = unknown> {
  code?: number | string;
  /** Shown to the user. */
  msg?: string;
  data?: Data;
}

/** A refusal by the service, with its own message. */
class ServiceError extends Error {
  constructor(
    message: string,
    readonly code: ApiEnvelope['code'],
  ) {
    super(message);
  }
}

/**
 * Throws if the reply is no envelope: a gateway that can't reach the service sends its own page.
 */
export async function envelopeOf<Data>(reply: Response): Promise<ApiEnvelope<Data>> {
  const text = await wholeText(reply, LONGEST).catch((error: Error) => {
    throw connectionFailure(error);
  });
  const envelope = parse<Data>(text);
  if (envelope?.code !== undefined) return envelope;
  throw new Error(`在线服务暂时不可用（HTTP ${reply.status}），请稍后重试`);
}

function parse<Data>(text: string): ApiEnvelope<Data> | undefined {
  try {
    return Object(JSON.parse(text, withoutNull)) as ApiEnvelope<Data>;
  } catch {
    return undefined;
  }
}

/** The service sends null for some missing fields and omits others. This makes both undefined. */
function withoutNull(this: unknown, name: string, value: unknown): unknown {
  return value === null && name !== 'data' && !Array.isArray(this) ? undefined : value;
}

const SUCCESS: readonly unknown[] = [200, '200', 'SUCCESS'];

/**
 * Returns the data of a success and throws for a refusal. `failed` begins the error message if the
 * service gives none.
 */
export function dataOf<Data>({ code, msg, data }: ApiEnvelope<Data>, failed = '接口错误'): Data {
  if (SUCCESS.includes(code)) return data as Data;
  throw new ServiceError(msg || `${failed}（code=${code}）`, code);
}

export function isNeedLoginError(error: unknown): boolean {
  const { code, message } = Object(error) as Partial<ServiceError>;
  return ['401', '403'].includes(String(code)) || String(message).includes('登录');
}
