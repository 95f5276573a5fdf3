import type { AiEventName } from '@vondrel/bridge';
import type { Sending } from '../subject';

const PIECE = 5;
const PAUSE_MS = 15;

/** Line breaks would end an event. */
const escaped = (text: string) =>
  text.replaceAll('\\', '\\\\').replaceAll('\r', '\\r').replaceAll('\n', '\\n');

/**
 * Sends events in order. The text of the answer is sent a few characters at a time, as a model
 * would.
 */
export function sendStream(events: [name: AiEventName, data: string][]): Sending {
  return async (response, { pauseMs }) => {
    response.setHeader('Content-Type', 'text/event-stream; charset=utf-8');
    const send = (name: string, data: string) =>
      response.write(`event: ${name}\ndata: ${escaped(data)}\n\n`);
    for (const [name, data] of events) {
      const characters = name === 'delta' ? Array.from(data) : [];
      if (characters.length === 0) send(name, data);
      for (let at = 0; at < characters.length && !response.destroyed; at += PIECE) {
        send(name, characters.slice(at, at + PIECE).join(''));
        await new Promise((resolve) => setTimeout(resolve, pauseMs() ?? PAUSE_MS));
      }
    }
    response.end();
  };
}
