import { errMsg } from '@vondrel/bridge';
import { useCallback, useEffect, useRef, useState } from 'react';
import { useActions, useApp } from '../../../../app';
import { defaultStatuses, resetMiaoWang, saveMiaoWang } from '../../../../charts/ziwei/miaowang';
import type { MiaoWangMap } from '../../../../charts/ziwei/types';
import {
  clearMiaoWangDraft,
  initMiaoWangDraft,
  isMiaoWangDraftDirty,
  miaoWangSignature,
  writeMiaoWangDraft,
} from './draft';

interface Draft {
  draft: MiaoWangMap;
  /** It was left unsaved the last time. */
  recovered: boolean;
  /** The table that was last seen, and the signature of the one that the draft is based on. */
  seen: MiaoWangMap;
  base: string;
}

const begin = (committed: MiaoWangMap): Draft => ({
  ...initMiaoWangDraft(committed),
  seen: committed,
  base: miaoWangSignature(committed),
});

/** The brightness table as it is being edited, with its saving. */
export function useMiaoWangDraft() {
  const committed = useApp((app) => app.miaoWangMap);
  const { refreshMiaoWang } = useActions();
  const [state, setState] = useState(() => begin(committed));
  const [isBusy, setBusy] = useState(false);
  const [message, setMessage] = useState('');
  const isRunning = useRef(false);

  // The table has changed: by another window, by a reset, or because it has come at last.
  if (committed !== state.seen) {
    const isSame = miaoWangSignature(committed) === state.base;
    setState(isSame ? { ...state, seen: committed } : begin(committed));
    if (!isSame) setMessage('');
  }

  const { draft, recovered, base } = state;
  const isLoaded = Object.keys(committed).length > 0;
  const isDirty = isLoaded && isMiaoWangDraftDirty(committed, draft);
  useEffect(() => {
    if (isDirty) writeMiaoWangDraft(base, draft);
    else if (isLoaded) clearMiaoWangDraft();
  }, [isDirty, isLoaded, base, draft]);

  // It is read at the start; when that failed, here is the second chance.
  useEffect(() => {
    if (!isLoaded) void refreshMiaoWang();
  }, [isLoaded, refreshMiaoWang]);

  const setCell = useCallback((star: string, branch: string, status: string) => {
    setMessage('');
    setState((now) => {
      const row = { ...(now.draft[star] ?? defaultStatuses(star)), [branch]: status };
      return { ...now, recovered: false, draft: { ...now.draft, [star]: row } };
    });
  }, []);

  const run = async (done: string, failure: string, work: () => Promise<void>) => {
    if (isRunning.current) return;
    isRunning.current = true;
    setBusy(true);
    setMessage('');
    try {
      await work();
      await refreshMiaoWang();
      setMessage(done);
    } catch (error) {
      setMessage(`${failure}：${errMsg(error)}`);
    } finally {
      isRunning.current = false;
      setBusy(false);
    }
  };
  const save = () =>
    run('保存成功，已实时生效', '保存失败', async () => {
      await saveMiaoWang(draft);
      // Before the table is read again, or what was edited meanwhile would be taken for outdated.
      setState((now) => ({ ...now, recovered: false, base: miaoWangSignature(draft) }));
    });
  const reset = () =>
    run('已恢复默认庙旺表', '恢复失败', async () => {
      await resetMiaoWang();
      setState((now) => ({ ...now, draft: now.seen, recovered: false }));
    });

  return {
    isLoaded,
    draft,
    isDirty,
    isRecovered: recovered && isDirty,
    isBusy,
    message,
    setCell,
    save,
    reset,
  };
}
