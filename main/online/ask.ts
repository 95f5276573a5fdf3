import type { ApiEnvelope, Form } from '@vondrel/bridge';
import { cloudFetch } from './cloudFetch';
import { assertSuccess, dataOf, envelopeOf, isOwnRefusal } from './envelope';
import { asUnanswered } from './failureCode';

export interface AskOptions<Data> {
  /** The form of the data in the reply. */
  reply: Form<Data>;
  /** Writes the reply to the log. */
  log: (envelope: ApiEnvelope) => void;
  /** Begins the error message if the service gives none. */
  failed?: string;
  /** See `cloudFetch`. */
  mayRenew?: () => boolean;
}

/**
 * Sends a request whose reply is an envelope, and returns the data in it. Every failure but a
 * refusal is `unanswered`, also a success with data of another form: the service may have carried
 * out the request.
 */
export async function ask<Data>(
  url: string,
  init: RequestInit,
  { reply: form, log, failed, mayRenew }: AskOptions<Data>,
): Promise<Data> {
  let isAnswered = false;
  try {
    const reply = await cloudFetch(url, init, mayRenew);
    const envelope = await envelopeOf(reply);
    log(envelope);
    isAnswered = isOwnRefusal(reply.status, envelope);
    assertSuccess(envelope, failed);
    isAnswered = false;
    return dataOf(envelope, form);
  } catch (failure) {
    throw isAnswered ? failure : asUnanswered(failure);
  }
}
