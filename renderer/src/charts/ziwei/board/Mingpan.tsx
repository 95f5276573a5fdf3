import { type MouseEvent, useEffect, useRef, useState } from 'react';
import { resolveFenxiang } from '../overlay';
import { panKindOfCharType } from '../plateStyle';
import type { ChartData, LayerJump, LayerState } from '../types';
import type { Settings } from '../../../settings/types';
import { boardLook } from './boardLook';
import { boardMarksOf } from './boardMarks';
import { type BirthSteps, CenterPanel } from './CenterPanel';
import type { Rect } from './geometry/shapes';
import { navOf } from './layerJumps';
import { PalaceFrame } from './PalaceFrame';
import { NavTitleSuppressed } from './palace/NavSpan';
import type { FlyingHit } from './palace/PalaceCell';
import { useZiweiStudyHover, type ZiweiStudyHover } from './palace/useZiweiStudyHover';
import type { PalaceRect, StarChipRect } from './rects';
import { useBoardRects } from './useBoardRects';
import { useStable } from './useStable';
import './mingpan.css';

export interface MingpanProps {
  data: ChartData;
  settings: Settings;
  /** 自化 filter of the 四化 board. */
  fenxiang?: string;
  layer?: LayerState;
  birthSteps?: BirthSteps;
  /** Whether name and birth are hidden at first. */
  isHidden?: boolean;
  /** Called when the user hides or shows them. */
  onHide?: (isHidden: boolean) => void;
  /** 转宫: branch → the palace's name as seen from the clicked one. */
  zhuanGongMap?: Readonly<Record<string, string>> | null;
  onPalaceClick?: (dizhi: string) => void;
  onRegisterPos?: (rect: PalaceRect) => void;
  onRegisterStar?: (rect: StarChipRect) => void;
  /** Called with the rectangles of all texts on the board. */
  onRegisterTexts?: (texts: readonly Rect[]) => void;
  onStarBoxChange?: () => void;
  /** Flying transformations by the branch where they land. */
  fgHuaByPalace?: Readonly<Record<string, readonly FlyingHit[]>>;
  zihuaLineColor?: 'colorful' | 'red';
  studyOn?: boolean;
  onStudyHover?: (hover: ZiweiStudyHover | null) => void;
  onStudyProbe?: () => void;
  onLayerJump?: (jump: LayerJump) => void;
}

interface Selection {
  data: ChartData;
  dizhi: string | null;
}

/**
 * For this long after a jump, and after the board has appeared, the second click of a double click
 * selects no palace. The first click hit a hot spot or a list that opens the board.
 */
const JUMP_ECHO_MS = 700;

export function Mingpan(props: MingpanProps) {
  const { data, settings, layer, studyOn = false, onLayerJump } = props;
  const area = useRef<HTMLDivElement>(null);
  const lastJump = useRef(-Infinity);
  useEffect(() => void (lastJump.current = performance.now()), []);
  const [selection, setSelection] = useState<Selection>({ data, dizhi: null });
  // A new chart or time layer starts without a selected palace.
  if (selection.data !== data) setSelection({ data, dizhi: null });
  const onChipRef = useBoardRects(area, props);
  const hover = useZiweiStudyHover(studyOn, props.onStudyHover, props.onStudyProbe);

  const kind = panKindOfCharType(data.panType);
  const filter = resolveFenxiang(props.fenxiang ?? '', kind === 'sihua');
  const selected = selection.dizhi;

  const select = useStable((event: MouseEvent, dizhi: string) => {
    if (event.detail > 1 && event.timeStamp - lastJump.current < JUMP_ECHO_MS) return;
    setSelection({ data, dizhi: selected === dizhi ? null : dizhi });
    props.onPalaceClick?.(dizhi);
  });
  const jump = useStable((target: LayerJump) => {
    lastJump.current = performance.now();
    onLayerJump?.(target);
  });

  const palaces = data.palaces.toSorted((a, b) => a.gridRow - b.gridRow || a.gridCol - b.gridCol);
  const board = boardLook(settings, kind);
  const marks = boardMarksOf(settings, kind);
  return (
    <NavTitleSuppressed value={studyOn}>
      <div className="mp-area" ref={area}>
        <div className={`mp-board ${board.className}`} style={board.style}>
          {palaces.map((p) => (
            <PalaceFrame
              key={`${p.dizhi}-${kind}`}
              p={p}
              layer={layer?.layer}
              feixing={kind === 'feixing'}
              isSanhe={kind === 'sanhe'}
              selected={selected === p.dizhi}
              jumps={layer && onLayerJump ? navOf(data, layer, p) : NO_JUMPS}
              onJump={jump}
              onChipRef={onChipRef}
              fgHua={props.fgHuaByPalace?.[p.dizhi]}
              zhuanGong={props.zhuanGongMap?.[p.dizhi]}
              huaFilter={filter.hua}
              hideMingHua={filter.birthOnly}
              marks={marks}
              studyOn={studyOn}
              onSelect={select}
              onHoverMove={hover.handleMove}
              onHoverLeave={hover.handleLeave}
            />
          ))}
          <CenterPanel
            center={data.center}
            steps={props.birthSteps}
            zihuaLineColor={props.zihuaLineColor}
            isHidden={props.isHidden}
            onHide={props.onHide}
          />
        </div>
      </div>
    </NavTitleSuppressed>
  );
}

const NO_JUMPS = {};
