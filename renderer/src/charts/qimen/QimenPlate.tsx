import type { QimenChart } from '@vondrel/qimen';
import { type SyntheticEvent, useEffect, useMemo, useRef, useState } from 'react';
import { buildCell, makeWangShuai } from './cell';
import { GongHoverPopup } from './GongHoverPopup';
import { QIMEN_GRID } from './grid';
import { qimenGongHoverOf } from './hover';
import { jiLineOf } from './lodging';
import type { QimenPlateOptions } from './plateOptions';
import { QimenPalaceCell } from './QimenPalaceCell';
import './relationRoles.css';
import './plate.css';

interface QimenPlateProps {
  /** An old saved board may lack some fields. */
  chart: QimenChart;
  options: QimenPlateOptions;
  selectedGong?: number;
  onPickGong: (gong: number) => void;
}

function cellsOf(chart: QimenChart, wangShuai: boolean) {
  const prosperity = makeWangShuai(chart, wangShuai);
  const palaces = new Map(chart.palaces?.map((palace) => [palace.gong, palace]));
  return QIMEN_GRID.map(({ gong }) => buildCell(chart, palaces.get(gong), gong, prosperity));
}

function gongOf({ target }: SyntheticEvent): number | undefined {
  const cell = (target as Element).closest<HTMLElement>('[data-gong]');
  return cell ? Number(cell.dataset['gong']) : undefined;
}

/** The nine palaces. */
export function QimenPlate({ chart, options, selectedGong, onPickGong }: QimenPlateProps) {
  const [hovered, setHovered] = useState<number>();
  const cells = useMemo(() => cellsOf(chart, options.wangShuai), [chart, options.wangShuai]);
  const hover = useMemo(
    () => (options.gongHover ? qimenGongHoverOf(chart, hovered) : undefined),
    [chart, hovered, options.gongHover],
  );
  const grid = useRef<HTMLDivElement>(null);
  // If the focus is on the board, it moves to the selected palace, so that the keyboard goes on
  // from there.
  useEffect(() => {
    const cell = grid.current?.querySelector<HTMLElement>('[aria-pressed=true]');
    if (grid.current?.contains(document.activeElement)) cell?.focus();
  }, [selectedGong]);
  const line = useMemo(() => jiLineOf(chart, options.jiLine), [chart, options.jiLine]);
  return (
    <div
      className="hue-text qm-plate"
      data-tinted={options.palaceColor || undefined}
      data-names={options.fullName ? 'full' : 'short'}
    >
      <div
        ref={grid}
        className="qm-grid"
        onClick={(event) => {
          const gong = gongOf(event);
          // Ignores the second click of a double click, because the first one may have opened the
          // board.
          if (gong !== undefined && event.detail < 2) onPickGong(gong);
        }}
        // Not when the pointer enters, because the board can open under a resting pointer.
        onPointerMove={(event) => setHovered(gongOf(event))}
        onPointerLeave={() => setHovered(undefined)}
      >
        {cells.map((view) => (
          <QimenPalaceCell
            key={view.gong}
            view={view}
            options={options}
            selected={view.gong === selectedGong}
          />
        ))}
        {line && (
          <svg className="qm-ji-line" viewBox="0 0 3 3" preserveAspectRatio="none">
            <line {...line} vectorEffect="non-scaling-stroke" />
          </svg>
        )}
        {hover && <GongHoverPopup info={hover} />}
      </div>
    </div>
  );
}
