import { errMsg, type StudyChatListRow } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useState } from 'react';
import { reportError } from '../../lib/reportError';
import { useDialog } from '../../ui/DialogProvider';
import { useLoading } from '../../ui/useLoading';
import type { Conversation } from '../conversation/conversation';

export interface Sessions {
  /** Undefined until they are loaded. */
  list: readonly StudyChatListRow[] | undefined;
  /** The error if no list could be loaded. A list that was loaded before stays. */
  failure: string | undefined;
  reload: () => void;
  /** Adds older conversations to the list; missing if there are none. */
  showOlder?: () => void;
}

/**
 * The stored conversations, the latest first. Without `scene`, all scenes are included. The list
 * starts with `step` rows and grows by `step`. `onRead` gets the rows whenever they are read.
 */
export function useSessions(
  step: number,
  scene?: string,
  onRead?: (rows: readonly StudyChatListRow[]) => void,
): Sessions {
  const [limit, setLimit] = useState(step);
  const { value, isLoading, error, reload } = useLoading(
    // Reads one more than is shown, to know whether there are older ones.
    async () => ({ rows: await desk.chatHistory.list(limit + 1, scene), limit }),
    [limit, scene],
    { subjects: ['chats'], keepsOld: true },
  );
  const tell = useEffectEvent(() => onRead?.(value?.rows ?? []));
  useEffect(() => {
    if (!isLoading) tell();
  }, [value, isLoading]);
  return {
    list: value?.rows.slice(0, value.limit),
    failure: value ? undefined : error || undefined,
    reload,
    ...(value &&
      value.rows.length > value.limit && { showOlder: () => setLimit(value.limit + step) }),
  };
}

/** Asks the user and deletes a conversation. Resolves to true if it was the open one. */
export function useRemoveSession(conversation: Conversation) {
  const { confirm, alert } = useDialog();
  return async (session: StudyChatListRow, openNote = ''): Promise<boolean> => {
    const { id, title } = session;
    const isOpen = conversation.get().chat?.id === id;
    const note = isOpen ? openNote : '';
    const asked = `确定删除会话「${title || '研习会话'}」吗？删除后不可恢复${note}。`;
    if (!(await confirm(asked, '删除会话'))) return false;
    try {
      return await conversation.remove(id);
    } catch (error) {
      reportError('研习会话删除失败', error, { chatId: id });
      await alert(`删除失败：${errMsg(error)}`);
      return false;
    }
  };
}
