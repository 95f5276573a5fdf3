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
  /** True if the draft was left unsaved by an earlier visit. */
  recovered: boolean;
  /** The last known table. `base` is the signature of the table on which the draft is based. */
  seen: MiaoWangMap;
  base: string;
}

const begin = (committed: MiaoWangMap): Draft => ({
  ...initMiaoWangDraft(committed),
  seen: committed,
  base: miaoWangSignature(committed),
});

/** The brightness table with unsaved changes, and the functions to edit, save and reset it. */
export function useMiaoWangDraft() {
  const committed = useApp((app) => app.miaoWangMap);
  const { refreshMiaoWang } = useActions();
  const [state, setState] = useState(() => begin(committed));
  const [isBusy, setBusy] = useState(false);
  const [message, setMessage] = useState('');
  const isRunning = useRef(false);

  // The table has changed: another window saved it, it was reset, or it has only now been loaded.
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

  // The table is normally read at the start. If that failed, this tries again.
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
      // Set before the table is read again, or changes made meanwhile would be dropped as outdated.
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
