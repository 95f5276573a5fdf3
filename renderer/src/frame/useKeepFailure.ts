import { useEffect } from 'react';
import { onKeepFailure } from '../lib/kept';
import { useDialog } from '../ui/DialogProvider';

/** Tells the user if drafts and tabs cannot be written to the disk. */
export function useKeepFailure(): void {
  const { alert } = useDialog();
  useEffect(
    () =>
      onKeepFailure(
        (reason) => void alert(`${reason}。\n刚才输入的内容还在窗口里，处理好之前请不要退出应用。`),
      ),
    [alert],
  );
}
