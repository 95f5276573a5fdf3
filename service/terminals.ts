import type { IncomingMessage, ServerResponse } from 'node:http';

/** Where whoever starts the service waits for its lines. */
const TERMINAL_PATH = '/terminal';
/** Tells this service from any other program at the port. */
const MARK = { name: 'x-vondrel-service', value: 'stand-in' };

const ALONE_MS = 10_000;

/**
 * Terminals that show the service's lines. The service lives as long as one of them is connected, and
 * so ends with the last application, even with one that was killed.
 */
export function openTerminals(end: () => void) {
  const open = new Set<ServerResponse>();
  const alone = setTimeout(end, ALONE_MS);

  function connect(request: IncomingMessage, response: ServerResponse): boolean {
    if (request.url !== TERMINAL_PATH || !request.headers.client) return false;
    clearTimeout(alone);
    open.add(response);
    response.once('close', () => {
      open.delete(response);
      if (open.size === 0) end();
    });
    response.setHeader(MARK.name, MARK.value);
    response.flushHeaders();
    return true;
  }

  return {
    connect,
    print: (line: string) => open.forEach((response) => response.write(`${line}\n`)),
  };
}
