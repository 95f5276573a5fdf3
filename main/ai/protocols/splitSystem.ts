import type { ChatMessage } from '@vondrel/bridge';

/** For protocols that take the system's instructions apart from the conversation. */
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
