import { errMsg } from '@vondrel/bridge';
import type { PackProgress } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useDialog } from '../../ui/DialogProvider';

export interface Downloads {
  /** Packs under way, with their per cent. */
  percents: Readonly<Record<string, number>>;
  /** The last failure of each pack, in the order in which they failed. */
  errors: ReadonlyMap<string, string>;
  /** The pack that this page fetches; one at a time. */
  busy: string | undefined;
  download: (packId: string) => Promise<void>;
  dismiss: (packId: string) => void;
}

/** Follows every download, also those that nobody here has asked for. */
export function useDownloads(onInstalled: (packId: string, silent: boolean) => void): Downloads {
  const { alert } = useDialog();
  const [percents, setPercents] = useState<Downloads['percents']>({});
  const [errors, setErrors] = useState<Downloads['errors']>(new Map());
  const [busy, setBusy] = useState<string>();
  /** A failure comes both as news and as the answer; one box tells it. */
  const told = useRef(new Map<string, string>());

  const dismiss = (packId: string) =>
    setErrors((now) => new Map([...now].filter(([id]) => id !== packId)));
  const hear = useEffectEvent(({ packId, percent, stage, silent, error }: PackProgress) => {
    setPercents((now) => {
      const { [packId]: shown, ...others } = now;
      if (stage === 3 || stage === -1) return others;
      // News come with every piece of the file.
      return shown === percent ? now : { ...others, [packId]: percent };
    });
    if (stage === 3) {
      told.current.delete(packId);
      dismiss(packId);
      onInstalled(packId, silent);
    }
    if (stage !== -1) return;
    const text = error ?? '未知错误';
    setErrors((now) => new Map(now).set(packId, text));
    if (silent || told.current.get(packId) === text) return;
    told.current.set(packId, text);
    void alert(`下载失败：${text}`);
  });
  useEffect(() => desk.pack.onProgress((progress) => hear(progress)), []);

  useEffect(() => {
    let isOpen = true;
    desk.pack.silentCheck().catch(() => {});
    desk.pack.failures().then(
      (failures) => {
        if (!isOpen) return;
        const known = failures.map(({ packId, msg }) => [packId, msg] as const);
        setErrors((now) => new Map([...known, ...now]));
      },
      () => {},
    );
    return () => {
      isOpen = false;
    };
  }, []);

  async function download(packId: string): Promise<void> {
    if (busy) return;
    setBusy(packId);
    try {
      await desk.pack.download(packId);
    } catch (error) {
      const text = errMsg(error);
      if (told.current.get(packId) !== text) void alert(`下载失败：${text}`);
    } finally {
      setBusy(undefined);
    }
  }
  return { percents, errors, busy, download, dismiss };
}
