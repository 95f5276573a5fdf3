import { useEffect } from 'react';
import { onKeepFailure } from '../lib/kept';
import { useDialog } from '../ui/DialogProvider';

/** Tells the user if drafts and tabs cannot be written to the disk. */
export function useKeepFailure(): void {
  const { alert } = useDialog();
  useEffect(
    () =>
      onKeepFailure(
        (reason) =>
          void alert(
            `输入的内容暂时没能存到磁盘。${reason}。\n它们还在窗口里，处理好之前请不要退出应用。`,
          ),
      ),
    [alert],
  );
}
