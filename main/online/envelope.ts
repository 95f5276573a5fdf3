import { envelope } from '@vondrel/bridge';
import type { ApiEnvelope, Form } from '@vondrel/bridge';
import { wholeText } from '../lib/replyText';
import { connectionFailure } from './connectionFailure';

/** In characters. One reply may hold all notes of an account. */
const LONGEST = 64 * 1024 * 1024;

const UNREADABLE = '在线服务返回的数据有误，请稍后重试';
const awayText = (status: ApiEnvelope['code']) =>
  `在线服务暂时不可用（HTTP ${status}），请稍后重试`;

/** A refusal by the service, with its own message. */
class ServiceError extends Error {
  constructor(
    message: string,
    readonly code: ApiEnvelope['code'],
    /** The service has said why. */
    readonly isExplained: boolean,
  ) {
    super(message);
  }
}

/**
 * Throws if the reply is no envelope: a gateway that can't reach the service sends its own page.
 */
export async function envelopeOf(reply: Response): Promise<ApiEnvelope> {
  const text = await wholeText(reply, LONGEST).catch((error: Error) => {
    throw connectionFailure(error);
  });
  try {
    return envelope(JSON.parse(text));
  } catch (cause) {
    throw new Error(reply.ok ? UNREADABLE : awayText(reply.status), { cause });
  }
}

const SUCCESS: readonly unknown[] = [200, '200', 'SUCCESS'];

/** Throws if the service has refused the request. `failed` is said if it doesn't tell why. */
export function assertSuccess(envelope: ApiEnvelope, failed = '接口错误'): void {
  const { code, msg } = envelope;
  if (SUCCESS.includes(code)) return;
  const message = msg ? inChinese(envelope, msg) : `${failed}（code=${code}）`;
  throw new ServiceError(message, code, Boolean(msg));
}

/**
 * A gateway that answers in place of the service does so in English, and its code is the HTTP
 * status.
 */
const isOfGateway = ({ code, msg = '' }: ApiEnvelope): boolean =>
  /^[45]\d\d$/.test(String(code)) && !/\p{Script=Han}/u.test(msg);

/** With such a status, a gateway may have passed the request on. */
const isOutage = (status: ApiEnvelope['code']) => /^(408|5\d\d)$/.test(String(status));

/**
 * Whether the service itself has refused the request. Otherwise it may have carried it out, although
 * a gateway says that it failed, perhaps only by the code in the envelope. Some services use 500 for
 * their own refusals.
 */
export const isOwnRefusal = (status: number, envelope: ApiEnvelope): boolean =>
  status <= 500 && !(isOfGateway(envelope) && [status, envelope.code].some(isOutage));

function inChinese(envelope: ApiEnvelope, msg: string): string {
  if (!isOfGateway(envelope)) return msg;
  const { code } = envelope;
  if (['401', '403'].includes(String(code))) return '请先登录';
  if (String(code) === '429') return '操作太频繁，请稍后重试';
  return awayText(code);
}

/** Returns the data of a success in its declared form. */
export function dataOf<Data>({ data }: ApiEnvelope, form: Form<Data>): Data {
  try {
    // Some services send an empty text if there are none.
    return form(data === '' ? undefined : data);
  } catch (cause) {
    console.warn('[cloud] 返回的数据有误:', (cause as Error).message);
    throw new Error(UNREADABLE, { cause });
  }
}

/** 登陆 is a common misspelling. */
const ENDED_LOGIN = /登[录陆]|token|令牌|凭证|(会话|身份).*(过期|失效|超时)/i;

/**
 * Whether the service forbids the user something for another reason than the login, for example
 * their level.
 */
export function isForbidden(error: unknown): boolean {
  const { code, message, isExplained } = Object(error) as Partial<ServiceError>;
  return String(code) === '403' && isExplained === true && !ENDED_LOGIN.test(String(message));
}

export function isNeedLoginError(error: unknown): boolean {
  const { code, message } = Object(error) as Partial<ServiceError>;
  return ['401', '403'].includes(String(code)) || String(message).includes('登录');
}
