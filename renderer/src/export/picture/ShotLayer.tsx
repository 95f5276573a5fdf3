/*
 * Renders a board in a popover just to take its picture. Once the layer is mounted, it opens,
 * waits for the board to settle and for the fonts to load, and then captures the inner box without
 * the notice above it. The caller gets a promise of the picture through `onTaken`, so a failed
 * capture reaches it as a rejection.
 */
import { useEffect, useLayoutEffect, useRef } from 'react';
import { useApp } from '../../app';
import type { PersonInput } from '../../birth/types';
import { BaziPanel } from '../../charts/bazi/BaziPanel';
import type { LuckMonth } from '../../charts/bazi/luck';
import { ChartPlate } from '../../charts/ziwei/board/ChartPlate';
import { sanFangEnabledOf, sanFangOf } from '../../charts/ziwei/overlay';
import { panKindOfCharType } from '../../charts/ziwei/plateStyle';
import type { ChartData } from '../../charts/ziwei/types';
import { captureElement } from './captureElement';
import './shot.css';

/**
 * The key `chart` decides which board is rendered and which class its box gets.
 */
export type ShotPlate =
  | { chart: ChartData; isHidden?: boolean }
  | { person: PersonInput; luck?: LuckMonth };

interface ShotLayerProps {
  plate: ShotPlate;
  onTaken: (picture: Promise<string>) => void;
}

/** The board needs two more renders, to measure its texts and to draw its lines. */
const SETTLE_MS = 160;

/** Shows a board over the whole window, because only visible elements can be captured. */
export function ShotLayer({ plate, onTaken }: ShotLayerProps) {
  const layer = useRef<HTMLDivElement>(null);
  const box = useRef<HTMLDivElement>(null);
  // A manual popover stays hidden until it is shown by code. The layout effect does this before
  // the browser paints, and so before the timer below can fire.
  useLayoutEffect(() => layer.current?.showPopover(), []);
  useEffect(() => {
    const timer = setTimeout(() => {
      onTaken(document.fonts.ready.then(() => captureElement(box.current!, 'board')));
    }, SETTLE_MS);
    // Unmounting within the delay cancels the capture. A changed `onTaken` also restarts the wait,
    // and leads to another picture if the first was already begun, so callers should pass a stable
    // function.
    return () => clearTimeout(timer);
  }, [onTaken]);
  return (
    <div ref={layer} className="shot-layer" popover="manual" role="status">
      正在生成盘面截图…
      <div ref={box} data-paper="" className={'chart' in plate ? 'shot-ziwei' : 'shot-bazi'}>
        {'chart' in plate ? <ZiweiPlate {...plate} /> : <BaziPlate {...plate} />}
      </div>
    </div>
  );
}

function ZiweiPlate({ chart, isHidden }: { chart: ChartData; isHidden?: boolean }) {
  const settings = useApp((app) => app.settings);
  const fenxiang = useApp((app) => app.fenxiang);
  const kind = panKindOfCharType(chart.panType);
  return (
    <ChartPlate
      className="canvas-area"
      data={chart}
      layer={chart.layer}
      fenxiang={fenxiang}
      settings={settings}
      sanFang={sanFangOf(chart, sanFangEnabledOf(settings, kind))}
      mingpanProps={{ isHidden }}
    />
  );
}

function BaziPlate({ person, luck }: { person: PersonInput; luck?: LuckMonth }) {
  const settings = useApp((app) => app.settings);
  return <BaziPanel person={person} settings={settings} startLuck={luck} />;
}
