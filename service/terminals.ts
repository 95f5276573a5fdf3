import type { IncomingMessage, ServerResponse } from 'node:http';

/** The path at which an application connects to receive the lines of the service. */
const TERMINAL_PATH = '/terminal';
/** A header that distinguishes this service from any other program at the port. */
const MARK = { name: 'x-vondrel-service', value: 'stand-in' };

const ALONE_MS = 10_000;

/**
 * Sends the lines of the service to the terminals of all connected applications. The service ends
 * when the last connection closes, which also happens if the application is killed.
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
