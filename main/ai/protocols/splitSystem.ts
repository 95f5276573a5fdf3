import type { ChatMessage } from '@vondrel/bridge';

/** Separates the system messages, for protocols that send them in a field of their own. */
export function splitSystem(messages: readonly ChatMessage[]): {
  system: string;
  rest: ChatMessage[];
} {
  const system: string[] = [];
  const rest: ChatMessage[] = [];
  for (const message of messages) {
    if (!message) continue;
    const content = String(message.content ?? '');
    if (message.role !== 'system')
      rest.push({ role: message.role === 'assistant' ? 'assistant' : 'user', content });
    else if (content) system.push(content);
  }
  return { system: system.join('\n\n'), rest };
}
