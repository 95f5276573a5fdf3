import { cloudFetch } from './cloudFetch';
import { dataOf, envelopeOf } from './envelope';
import type { ApiEnvelope } from './envelope';
import { asUnanswered } from './failureCode';

interface AskOptions<Data> {
  /** Writes the reply to the log. */
  log: (envelope: ApiEnvelope<Data>) => void;
  /** Begins the sentence for a refusal without words. */
  failed?: string;
  /** See `cloudFetch`. */
  mayRenew?: () => boolean;
}

/** Sends a request whose reply is an envelope, and answers the data in it. */
export async function ask<Data>(
  url: string,
  init: RequestInit,
  { log, failed, mayRenew }: AskOptions<Data>,
): Promise<Data> {
  let isAnswered = false;
  try {
    const reply = await cloudFetch(url, init, mayRenew);
    const envelope = await envelopeOf<Data>(reply);
    // A gateway may refuse in an envelope too, after the service has done what it was asked.
    isAnswered = reply.status < 500;
    log(envelope);
    return dataOf(envelope, failed);
  } catch (failure) {
    throw isAnswered ? failure : asUnanswered(failure);
  }
}
