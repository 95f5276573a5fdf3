/*
 * Renders the content of one palace in one of three forms. With `isSanhe` and a layer it hands
 * everything to SanheCell; otherwise it draws the star names with their transformations and puts
 * one of two bottoms under them, as `feixing` says. Names and transformations share one parent,
 * where explicit grid places tie each transformation to the column of its star.
 */
import type { CSSProperties } from 'react';
import type { ChartPalace, Hua, LayerKey } from '../../types';
import type { BoardMarks } from '../boardMarks';
import { HUA_COLOR, HUA_LETTER, HUA_TEXT } from '../hua';
import { FeixingBottom } from './FeixingBottom';
import type { NavActions } from './NavSpan';
import { SanheCell } from './SanheCell';
import { shortRowOf, STARS_IN_ROW } from './starRows';
import { SihuaBottom } from './SihuaBottom';
import { type ChipRef, StarChip } from './StarChip';

/** A flying transformation that lands on a star of the palace. */
export interface FlyingHit {
  /**
   * Compared with the names of the palace's stars; if several hits name the same star, the first
   * one gives the colour.
   */
  star: string;
  hua: Hua;
}

export interface PalaceCellProps {
  p: ChartPalace;
  marks: BoardMarks;
  /** The time layer shown. Without one there are no layer names. */
  layer?: LayerKey;
  feixing?: boolean;
  isSanhe?: boolean;
  nav?: NavActions;
  onChipRef?: ChipRef;
  fgHua?: readonly FlyingHit[];
  /** The transformations to show; null shows all. */
  huaFilter?: ReadonlySet<Hua> | null;
  hideMingHua?: boolean;
  /** 转宫: the palace's name as seen from the clicked one. */
  zhuanGong?: string;
}

export function PalaceCell(props: PalaceCellProps) {
  // Without `nav` an empty object stands in, so each NavSpan finds no handler and renders plain
  // text.
  const { p, layer, feixing, isSanhe, nav = {} } = props;
  // SanheCell requires a layer, so without one the cell falls through to the other forms. `layer`
  // and `nav` stand after the spread to replace the optional values with the checked one and the
  // default.
  if (isSanhe && layer) return <SanheCell {...props} layer={layer} nav={nav} />;
  return (
    <>
      <StarsAndHua {...props} />
      {feixing ? (
        <FeixingBottom p={p} layer={layer} nav={nav} />
      ) : (
        <SihuaBottom p={p} layer={layer} nav={nav} />
      )}
    </>
  );
}

/** Star names with the transformations of each of the first six in the column under it. */
function StarsAndHua(props: PalaceCellProps) {
  const { p, marks, fgHua, huaFilter, onChipRef } = props;
  // A missing filter and null both let everything pass, while an empty set hides everything; what
  // is hidden becomes null and shows as a dash.
  const shown = (hua: Hua | null) => (hua && (!huaFilter || huaFilter.has(hua)) ? hua : null);
  const texts = marks.shengNianMark === 'letter' ? HUA_LETTER : HUA_TEXT;
  const withMingHua = marks.showMingHua && !props.hideMingHua;
  // With 10 stars this is 8, so the names at index 8 and 9 are marked early, though neither
  // reaches the limit of 12 for `wrapped`.
  const shortRow = shortRowOf(p.mainStars.length);
  return (
    <div className="mp-top">
      <div className="mp-stars">
        {p.mainStars.map((star, i) => (
          <StarChip
            key={i}
            star={star}
            wrapped={i >= STARS_IN_ROW}
            early={i >= shortRow}
            onChipRef={onChipRef}
            fgHua={fgHua?.find((hit) => hit.star === star.name)?.hua}
          />
        ))}
        {p.shengNianHua.map((hua, i) => (
          <HuaCell key={i} row={2} column={i + 1} hua={shown(hua)} texts={texts} />
        ))}
        {withMingHua &&
          p.mingHua.map((hua, i) => (
            <HuaCell key={i} row={3} column={i + 1} hua={shown(hua)} texts={texts} />
          ))}
      </div>
      <div className="mp-tags">
        {p.laiYin && <span className="mp-laiyin">来因</span>}
        {p.shen && marks.showShen && <span className="mp-shen">身</span>}
      </div>
    </div>
  );
}

interface HuaCellProps {
  row: 2 | 3;
  column: number;
  hua: Hua | null;
  texts: Readonly<Record<Hua, string>>;
}

/** Filled for the birth year, outlined for the stem of 命宫. */
function HuaCell({ row, column, hua, texts }: HuaCellProps) {
  const place = { gridRow: row, gridColumn: column };
  if (!hua)
    return (
      <span className="mp-hua mp-hua-none" style={place}>
        -
      </span>
    );
  // The stylesheet gets the colour as `--hua`; the row for 命宫 also sets it directly on its text.
  const color = HUA_COLOR[hua];
  const isYear = row === 2;
  return (
    <span
      className={`mp-hua ${isYear ? 'mp-hua-year' : 'mp-hua-ming'}`}
      style={{ ...place, '--hua': color } as CSSProperties}
    >
      {isYear ? (
        texts[hua]
      ) : (
        <span className="hue-text" style={{ color }}>
          {texts[hua]}
        </span>
      )}
    </span>
  );
}
