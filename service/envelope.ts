/*
 * Sends every reply as JSON with a code, a message and optional data.
 */
import type { ServerResponse } from 'node:http';

export function sendEnvelope(
  response: ServerResponse,
  envelope: { code: number; msg: string; data?: unknown },
): void {
  // Headers cannot be set any more, so the connection is cut instead.
  if (response.headersSent) {
    response.destroy();
    return;
  }
  response.setHeader('Content-Type', 'application/json; charset=utf-8');
  response.end(JSON.stringify(envelope));
}

export const sendData = (response: ServerResponse, data: unknown): void =>
  sendEnvelope(response, { code: 200, msg: 'success', data });
