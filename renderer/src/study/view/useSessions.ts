import { errMsg, type StudyChatListRow } from '@vondrel/bridge';
import { useRef } from 'react';
import { reportError } from '../../lib/reportError';
import { useDialog } from '../../ui/DialogProvider';
import { useLoaded } from '../../ui/useLoaded';
import type { Conversation } from '../conversation/conversation';

const NONE: readonly StudyChatListRow[] = [];

/** The stored conversations, the latest first, as they are now; of all scenes unless one is named. */
export function useSessions(limit: number, scene?: string): readonly StudyChatListRow[] {
  const last = useRef(NONE);
  const load = () =>
    desk.chatHistory.list(limit, scene).then(
      (rows) => (last.current = rows),
      // The list stays as it was.
      () => last.current,
    );
  return useLoaded(load, ['chats']) ?? NONE;
}

/** Deletes a conversation when the user agrees; answers whether it was the open one. */
export function useRemoveSession(conversation: Conversation) {
  const { confirm, alert } = useDialog();
  return async ({ id, title }: StudyChatListRow, openNote = ''): Promise<boolean> => {
    const isOpen = conversation.get().chat?.id === id;
    const note = isOpen ? openNote : '';
    const asked = `确定删除会话「${title || '研习会话'}」吗？删除后不可恢复${note}。`;
    if (!(await confirm(asked, '删除会话'))) return false;
    try {
      await conversation.remove(id);
      return isOpen;
    } catch (error) {
      reportError('研习会话删除失败', error, { chatId: id });
      await alert(`删除失败：${errMsg(error)}`);
      return false;
    }
  };
}
