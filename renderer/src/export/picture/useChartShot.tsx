import { type ReactNode, useEffect, useRef, useState } from 'react';
import { type AppState, useReadApp } from '../../app';
import { birthOfRow } from '../../birth/personInput';
import type { PersonInput } from '../../birth/types';
import { pickedLuckText } from '../../charts/bazi/baziCase';
import { buildChart } from '../../charts/ziwei/arrange';
import { CHAR_TYPE_MAP } from '../../charts/ziwei/plateStyle';
import { loadLater } from '../../ui/loadLater';
import { composeTitle } from '../plates/composeTitle';
import { captionInDocument, personCaption } from '../plates/personCaption';
import { figureOnScreen } from './captureBoard';
import type { ShotPlate } from './ShotLayer';
import { type ChartShotTarget, type NamedFigure, sameTarget, type ScreenPlate } from './shotTarget';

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
  capturePlates: (targets: readonly (ChartShotTarget | null)[]) => Promise<NamedFigure[]>;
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

  async function capture(target: ChartShotTarget | null): Promise<NamedFigure> {
    if (!target) return figureOnScreen();
    // 合盘 shows both boards in one style, whatever style the page has.
    if (!target.label && sameTarget(target, onScreen)) {
      const { pickedTime, luck, isHidden } = onScreen ?? {};
      // Both begin at once, because the user may turn to another board while one is waiting.
      const [figure, caption] = await Promise.all([
        figureOnScreen(),
        captionOf({ ...target, pickedTime, luck, isHidden }, readApp()),
      ]);
      return { ...figure, ...caption };
    }
    const plate = await plateOf(target, readApp());
    const isNatal = 'chart' in plate && plate.chart.layer.layer === 'benming';
    const shown = isNatal ? { ...target, pickedTime: '' } : target;
    const caption = await captionOf({ ...plate, ...shown }, readApp());
    return { dataUrl: await draw(plate), isBazi: 'person' in plate, ...caption };
  }

  async function draw(plate: ShotPlate): Promise<string> {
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
      const figures: NamedFigure[] = [];
      for (const target of targets) figures.push(await capture(target));
      return figures;
    },
    layer: shot && <ShotLayer {...shot} />,
  };
}

async function plateOf(target: ChartShotTarget, app: AppState): Promise<ShotPlate> {
  const isBazi = target.system === 'bazi';
  const { chart, panType = chart?.panType ?? CHAR_TYPE_MAP.sihua, luck, isHidden } = target;
  if (chart?.panType === panType && !isBazi) return { chart, isHidden };
  const person = await personOf(target);
  if (isBazi) {
    if (!person) throw new Error('该八字对象缺少完整生辰，无法生成盘面截图');
    return { person, luck };
  }
  try {
    if (person) {
      return { chart: buildChart(person, panType, app.settings, app.miaoWangMap), isHidden };
    }
  } catch {
    // The calendar has no such date.
  }
  throw new Error('该命盘缺少完整生辰，无法生成盘面截图');
}

const personOf = async ({ person, chart, uid }: ChartShotTarget) =>
  person ?? chart?.person ?? (await storedPerson(uid));

/** Whose board a picture shows, born when, and of which time. */
async function captionOf(target: ChartShotTarget, { settings }: AppState) {
  const { uid, name = '', label, luck, isHidden } = target;
  const isBazi = target.system === 'bazi';
  const person = await personOf(target);
  const names = [name];
  if (!person) return { caption: composeTitle([label, name]), names };
  const born = target.isStepped ? await storedPerson(uid) : undefined;
  const pickedTime = isBazi ? pickedLuckText(person, settings, luck) : target.pickedTime;
  const shown = { name, person, pickedTime, isHidden, ...(born && { born }) };
  const lines = personCaption(shown);
  return { caption: composeTitle([label, captionInDocument(lines)]), names };
}

async function storedPerson(uid: string | undefined): Promise<PersonInput | undefined> {
  const row = uid ? await desk.db.getPerson(uid).catch(() => null) : null;
  return row ? birthOfRow(row) : undefined;
}
