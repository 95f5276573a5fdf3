import {
  type CSSProperties,
  type ReactNode,
  type Ref,
  useEffect,
  useLayoutEffect,
  useReducer,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import {
  feiGongLieVisibleOf,
  lineOverCenterTextOf,
  overlayArgsOf,
  shadowPalacesOf,
} from '../overlay';
import { panKindOfCharType } from '../plateStyle';
import type { ChartData, LayerState, SanFang } from '../types';
import type { Settings } from '../../../settings/types';
import { FeiGongOverlay } from './FeiGongOverlay';
import { Mingpan, type MingpanProps } from './Mingpan';
import type { FeiGongLine } from './overlayLayout';
import { type PalaceRect, RectRegistry } from './rects';
import './plate.css';

interface ChartPlateProps {
  data: ChartData;
  layer?: LayerState;
  /** 自化 filter of the 四化 board. */
  fenxiang?: string;
  settings: Settings;
  feiGongLines?: readonly FeiGongLine[];
  feiGongFrom?: string | null;
  sanFang?: SanFang | null;
  /** Further props for the board. */
  mingpanProps?: Partial<MingpanProps>;
  className?: string;
  style?: CSSProperties;
  /** For small panes: halves the short marks. */
  compact?: boolean;
  boxRef?: Ref<HTMLDivElement>;
  children?: ReactNode;
}

/**
 * Delay of one more render after a change of the chart, because the layout may still shift, for
 * example when fonts arrive.
 */
const SETTLE_MS = 80;
const NO_LINES: never[] = [];

/**
 * The Zi Wei chart as every page shows it: the board with its lines. The host marks it with the
 * class `canvas-area`, which makes it the origin of all measured rectangles.
 */
export function ChartPlate(props: ChartPlateProps) {
  const { data, settings, feiGongLines, sanFang = null } = props;
  const [held, setHeld] = useState(() => ({ data, registry: new RectRegistry() }));
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  // Each chart needs its own rectangles.
  if (held.data !== data) setHeld({ data, registry: new RectRegistry() });
  const { registry } = held;

  // The lines use the rectangles that were measured after the last render. If any of them has
  // moved, this renders once more.
  useLayoutEffect(() => {
    if (registry.settle()) redraw();
  });
  useEffect(() => {
    const timer = setTimeout(redraw, SETTLE_MS);
    return () => clearTimeout(timer);
  }, [data]);

  const kind = panKindOfCharType(data.panType);
  const args = overlayArgsOf(data, settings, kind, props.fenxiang ?? '');
  const lines = (feiGongLieVisibleOf(settings) && feiGongLines) || NO_LINES;
  const shadowPalaces = shadowPalacesOf(settings, sanFang);
  const classes = ['chart-plate'];
  if (lineOverCenterTextOf(settings, kind)) classes.push('line-over-center-text');
  if (args.shortMode && args.zihuaMark !== 'none') classes.push('named-marks');
  if (props.className) classes.push(props.className);
  return (
    <div className={classes.join(' ')} style={props.style} ref={props.boxRef}>
      <Mingpan
        data={data}
        settings={settings}
        fenxiang={props.fenxiang}
        layer={props.layer}
        onRegisterPos={registry.registerPalace}
        onRegisterStar={registry.registerStar}
        onRegisterTexts={lines.length > 0 ? registry.registerTexts : undefined}
        // Renders within the same frame, so that the lines don't lag when a window is resized.
        onStarBoxChange={() => flushSync(redraw)}
        {...props.mingpanProps}
        zihuaLineColor={args.zihuaLineColor}
      />
      {shadowPalaces.length > 0 && <Shades branches={shadowPalaces} palaces={registry.palaces} />}
      <FeiGongOverlay
        lines={lines}
        zihuaLines={args.zihuaVisible ? args.zihuaLines : NO_LINES}
        palacePositions={registry.palaces}
        starPositions={registry.stars}
        texts={registry.texts}
        fromDizhi={props.feiGongFrom ?? null}
        sanFang={sanFang}
        shortMode={args.shortMode}
        zihuaLineColor={args.zihuaLineColor}
        zihuaMark={args.zihuaMark}
        zihuaSpread={args.zihuaSpread}
        compact={props.compact}
      />
      {props.children}
    </div>
  );
}

interface ShadesProps {
  branches: readonly string[];
  palaces: ReadonlyMap<string, PalaceRect>;
}

/** Shadows under the palaces of 三方四正. */
function Shades({ branches, palaces }: ShadesProps) {
  return (
    <div className="plate-shades" aria-hidden="true">
      {branches.map((dizhi) => {
        const rect = palaces.get(dizhi);
        if (!rect) return null;
        const { left, top, right, bottom } = rect;
        return <i key={dizhi} style={{ left, top, width: right - left, height: bottom - top }} />;
      })}
    </div>
  );
}
