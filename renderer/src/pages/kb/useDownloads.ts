import { errMsg } from '@vondrel/bridge';
import type { PackProgress } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useDialog } from '../../ui/DialogProvider';

export interface Downloads {
  /** The running downloads with their percentages. */
  percents: Readonly<Record<string, number>>;
  /** The last failure of each pack, in the order in which they failed. */
  packErrors: ReadonlyMap<string, string>;
  /** The pack that this page is downloading; one at a time. */
  busyPack: string | undefined;
  handleDownload: (packId: string) => Promise<void>;
  dismiss: (packId: string) => void;
}

/** Follows all downloads, including those that another page or the application started. */
export function useDownloads(onInstalled: (packId: string, silent: boolean) => void): Downloads {
  const { alert } = useDialog();
  const [percents, setPercents] = useState<Downloads['percents']>({});
  const [packErrors, setPackErrors] = useState<Downloads['packErrors']>(new Map());
  const [busyPack, setBusyPack] = useState<string>();
  /** Failures that were shown already: each one comes as an event and as a rejected request. */
  const told = useRef(new Map<string, string>());

  const dismiss = (packId: string) =>
    setPackErrors((now) => new Map([...now].filter(([id]) => id !== packId)));
  const hear = useEffectEvent(({ packId, percent, stage, silent, error }: PackProgress) => {
    setPercents((now) => {
      const { [packId]: shown, ...others } = now;
      if (stage === 3 || stage === -1) return others;
      // There is an event for every chunk. The same object avoids a render if the percentage is the
      // same.
      return shown === percent ? now : { ...others, [packId]: percent };
    });
    if (stage === 3) {
      told.current.delete(packId);
      dismiss(packId);
      onInstalled(packId, silent);
    }
    if (stage !== -1) return;
    const text = error ?? '未知错误';
    setPackErrors((now) => new Map(now).set(packId, text));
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
        setPackErrors((now) => new Map([...known, ...now]));
      },
      () => {},
    );
    return () => {
      isOpen = false;
    };
  }, []);

  async function handleDownload(packId: string): Promise<void> {
    if (busyPack) return;
    setBusyPack(packId);
    try {
      await desk.pack.download(packId);
    } catch (error) {
      const text = errMsg(error);
      if (told.current.get(packId) !== text) void alert(`下载失败：${text}`);
    } finally {
      setBusyPack(undefined);
    }
  }
  return { percents, packErrors, busyPack, handleDownload, dismiss };
}
