import type { StudyChatListRow } from '@vondrel/bridge';
import { useRef } from 'react';
import { useReloaded } from '../../ui/useLoaded';

const MOST = 30;

/** The latest stored reports of these scenes as they are now, and how to read them anew. */
export function useStoredReports(
  scene: string,
): [rows: readonly StudyChatListRow[] | undefined, reload: () => void] {
  const last = useRef<readonly StudyChatListRow[]>([]);
  const load = () =>
    desk.chatHistory.list(MOST, scene).then(
      (rows) => (last.current = rows),
      // The list stays as it was.
      () => last.current,
    );
  const [rows, reload] = useReloaded(load, ['chats']);
  return [rows, reload];
}
