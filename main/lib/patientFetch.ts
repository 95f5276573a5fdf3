import type { IncomingMessage } from 'node:http';
import type { Socket } from 'node:net';
import { ReadableStream } from 'node:stream/web';

/** Of silence, until the system asks whether the other end is still there. */
const PROBE_MS = 30_000;

/**
 * `fetch` for replies that may be silent for as long as they like, where the usual one gives up after
 * five minutes: a model may think longer. The body is a text. A failure says what happened, an abort
 * gives its own reason.
 */
export async function patientFetch(
  url: string,
  { method = 'GET', headers, body, signal }: RequestInit = {},
): Promise<Response> {
  const isSecure = url.toLowerCase().startsWith('https:');
  // Not needed while the application starts.
  const { request } = await (isSecure ? import('node:https') : import('node:http'));
  const options = {
    method,
    headers: Object.fromEntries(new Headers(headers)),
    signal: signal ?? undefined,
  };
  const reply = await new Promise<IncomingMessage>((resolve, reject) => {
    const sent = request(url, options, resolve);
    sent.on('error', (error) => reject(reasonOf(error, signal)));
    // Or a network that went away in the middle would never be noticed.
    sent.on('socket', (socket: Socket) => socket.setKeepAlive(true, PROBE_MS));
    sent.end(body as string | undefined);
  });
  return responseOf(reply, signal);
}

function responseOf(reply: IncomingMessage, signal: RequestInit['signal']): Response {
  // Whoever reads the body learns of a break; a body that nobody reads may break unheard.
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
  // The code says it all; the message names the address, which may look like a status.
  return new Error(`连接失败（${error.code ?? error.message}）`, { cause: error });
}
