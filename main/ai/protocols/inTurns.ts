import type { ChatMessage } from '@vondrel/bridge';

/**
 * Separates the system messages, and merges the others so that user and assistant take turns,
 * beginning with the user. Some providers refuse anything else, as do the chat templates of several
 * models that run on the user's own computer. Two questions follow one another after a failure, and
 * a summary comes before a question.
 */
export function inTurns(messages: readonly ChatMessage[]): {
  system: string;
  turns: ChatMessage[];
} {
  const system: string[] = [];
  const turns: ChatMessage[] = [];
  for (const message of messages) {
    if (!message) continue;
    const content = String(message.content ?? '');
    if (message.role === 'system') {
      if (content) system.push(content);
      continue;
    }
    const role = message.role === 'assistant' ? 'assistant' : 'user';
    const last = turns.at(-1);
    if (last?.role === role) last.content += `\n\n${content}`;
    else turns.push({ role, content });
  }
  if (turns.length === 0) turns.push({ role: 'user', content: '（继续）' });
  if (turns[0]!.role !== 'user') turns.unshift({ role: 'user', content: '（继续上文）' });
  return { system: system.join('\n\n'), turns };
}
