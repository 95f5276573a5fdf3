import type { PlateFigure } from '@vondrel/bridge';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { type AppState, useReadApp } from '../../app';
import { birthOfRow } from '../../birth/personInput';
import type { PersonInput } from '../../birth/types';
import { buildChart } from '../../charts/ziwei/arrange';
import { CHAR_TYPE_MAP } from '../../charts/ziwei/plateStyle';
import { loadLater } from '../../ui/loadLater';
import { captureChartArea } from './captureBoard';
import type { ShotPlate } from './ShotLayer';
import { type ChartShotTarget, sameTarget, type ScreenPlate } from './shotTarget';

const ShotLayer = loadLater(async () => (await import('./ShotLayer')).ShotLayer);

interface Shot {
  plate: ShotPlate;
  onTaken: (picture: Promise<string>) => void;
}

const SHOT_MS = 10_000;
const GONE = '截图时页面已关闭，请回到原处重新导出';

/**
 * Takes pictures of persons' boards, one after another. A board that is not on screen is shown over
 * the window for a moment, in `layer`, which the caller has to render.
 */
export function useChartShot(onScreen?: ScreenPlate | null): {
  /** Null means the board on screen. Rejects at the first failure, with a message for the user. */
  capturePlates: (targets: readonly (ChartShotTarget | null)[]) => Promise<PlateFigure[]>;
  layer: ReactNode;
} {
  const readApp = useReadApp();
  const [shot, setShot] = useState<Shot | null>(null);
  const isGone = useRef(false);
  const fail = useRef<(reason: Error) => void>(undefined);
  // If the caller is removed, its board is too, so a waiting capture has to fail.
  useEffect(() => {
    isGone.current = false;
    return () => {
      isGone.current = true;
      fail.current?.(new Error(GONE));
    };
  }, []);

  async function capture(target: ChartShotTarget | null): Promise<string> {
    if (!target || sameTarget(target, onScreen)) return captureChartArea();
    const plate = await plateOf(target, readApp());
    if (isGone.current) throw new Error(GONE);
    let timer: ReturnType<typeof setTimeout> | undefined;
    try {
      return await new Promise<string>((resolve, reject) => {
        fail.current = reject;
        timer = setTimeout(() => reject(new Error('盘面截图超时，请重试')), SHOT_MS);
        // A picture that arrives after the timeout is ignored.
        setShot({ plate, onTaken: (picture) => void picture.then(resolve, reject) });
      });
    } finally {
      clearTimeout(timer);
      setShot(null);
    }
  }
  return {
    async capturePlates(targets) {
      const figures: PlateFigure[] = [];
      for (const target of targets) {
        const dataUrl = await capture(target);
        figures.push({ dataUrl, ...(target?.caption && { caption: target.caption }) });
      }
      return figures;
    },
    layer: shot && <ShotLayer {...shot} />,
  };
}

async function plateOf(target: ChartShotTarget, app: AppState): Promise<ShotPlate> {
  const isBazi = target.system === 'bazi';
  const { chart, panType = chart?.panType ?? CHAR_TYPE_MAP.sihua } = target;
  if (chart?.panType === panType && !isBazi) return { chart };
  const person = target.person ?? chart?.person ?? (await storedPerson(target.uid));
  if (isBazi) {
    if (!person) throw new Error('该八字对象缺少完整生辰，无法生成盘面截图');
    return { person };
  }
  try {
    if (person) {
      return { chart: buildChart(person, panType, app.settings, app.miaoWangMap) };
    }
  } catch {
    // The calendar has no such date.
  }
  throw new Error('该命盘缺少完整生辰，无法生成盘面截图');
}

async function storedPerson(uid: string | undefined): Promise<PersonInput | undefined> {
  const row = uid ? await desk.db.getPerson(uid).catch(() => null) : null;
  return row ? birthOfRow(row) : undefined;
}
