import type { IncomingMessage } from 'node:http';
import type { Socket } from 'node:net';
import { ReadableStream } from 'node:stream/web';

/** After this much silence the system checks whether the server is still there. */
const PROBE_MS = 30_000;

/**
 * Like `fetch`, but without its limit of five minutes of silence, since a model may think longer.
 * `body` has to be a string. Errors say what happened; an abort throws the reason of the signal.
 */
export async function patientFetch(
  url: string,
  { method = 'GET', headers, body, signal }: RequestInit = {},
): Promise<Response> {
  const isSecure = url.toLowerCase().startsWith('https:');
  // Loaded only when needed, to keep the start of the application fast.
  const { request } = await (isSecure ? import('node:https') : import('node:http'));
  const options = {
    method,
    headers: Object.fromEntries(new Headers(headers)),
    signal: signal ?? undefined,
  };
  const reply = await new Promise<IncomingMessage>((resolve, reject) => {
    const sent = request(url, options, resolve);
    sent.on('error', (error) => reject(reasonOf(error, signal)));
    // Otherwise we would never notice that the network has gone away during a reply.
    sent.on('socket', (socket: Socket) => socket.setKeepAlive(true, PROBE_MS));
    sent.end(body as string | undefined);
  });
  return responseOf(reply, signal);
}

function responseOf(reply: IncomingMessage, signal: RequestInit['signal']): Response {
  // A reader of the body gets the error from there. Without this listener, an error in a body that
  // isn't read would end the process.
  reply.on('error', () => {});
  const headers = new Headers();
  const { rawHeaders, statusCode: status = 0 } = reply;
  for (let at = 0; at < rawHeaders.length; at += 2)
    headers.append(rawHeaders[at]!, rawHeaders[at + 1]!);
  const isBare = status === 204 || status === 304;
  const body = isBare ? null : ReadableStream.from(piecesOf(reply, signal));
  return new Response(body as ConstructorParameters<typeof Response>[0], { status, headers });
}

async function* piecesOf(reply: IncomingMessage, signal: RequestInit['signal']) {
  try {
    for await (const piece of reply) yield new Uint8Array(piece as Buffer);
  } catch (error) {
    throw reasonOf(error as Error, signal);
  }
}

function reasonOf(error: Error & { code?: string }, signal: RequestInit['signal']): unknown {
  if (signal?.aborted) return signal.reason;
  // The code is enough. The message contains the address, which may look like an HTTP status.
  return new Error(`连接失败（${error.code ?? error.message}）`, { cause: error });
}
