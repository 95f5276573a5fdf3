import { errMsg } from '@vondrel/bridge';
import { useEffect, useEffectEvent } from 'react';
import { storeNewDraft } from '../lib/drafts';
import { useDialog } from './DialogProvider';

/**
 * Stores a text that was typed for the first time when the user leaves it, without 保存. A change of
 * a stored text stays a draft. `key` is the one of the draft; undefined if there is none.
 */
export function useStoredOnLeaving(key: string | undefined): void {
  const { alert } = useDialog();
  const leave = useEffectEvent((left: string) => {
    storeNewDraft(left).catch(
      (error: unknown) =>
        void alert(
          `刚才写的内容还没有存入档案库：${errMsg(error)}\n它还在原来的页面，请回去再保存一次。`,
        ),
    );
  });
  useEffect(() => (key === undefined ? undefined : () => leave(key)), [key]);
}
