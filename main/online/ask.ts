import { cloudFetch } from './cloudFetch';
import { dataOf, envelopeOf } from './envelope';
import type { ApiEnvelope } from './envelope';
import { asUnanswered } from './failureCode';

interface AskOptions<Data> {
  /** Writes the reply to the log. */
  log: (envelope: ApiEnvelope<Data>) => void;
  /** Begins the error message if the service gives none. */
  failed?: string;
  /** See `cloudFetch`. */
  mayRenew?: () => boolean;
}

/** Sends a request whose reply is an envelope, and returns the data in it. */
export async function ask<Data>(
  url: string,
  init: RequestInit,
  { log, failed, mayRenew }: AskOptions<Data>,
): Promise<Data> {
  let isAnswered = false;
  try {
    const reply = await cloudFetch(url, init, mayRenew);
    const envelope = await envelopeOf<Data>(reply);
    // A gateway may also answer with an envelope, although the service has carried out the request.
    isAnswered = reply.status < 500;
    log(envelope);
    return dataOf(envelope, failed);
  } catch (failure) {
    throw isAnswered ? failure : asUnanswered(failure);
  }
}
