/*
 * Renders a whole palace of the 三合 board: star labels, a middle part and SanheBottom, plus the
 * `zhuanGong` name when there is one. In the natal layer the middle shows the birth year's
 * transformations, tags and ages; in any other it shows three rows of transformations and the
 * stars in `liuYao`. The same `layer` goes to the middle and the bottom, so both show the same
 * point in time.
 */
import type { ChartPalace, Hua, LayerKey } from '../../types';
import type { BoardMarks } from '../boardMarks';
import { HUA_TEXT } from '../hua';
import type { NavActions } from './NavSpan';
import type { PalaceCellProps } from './PalaceCell';
import { SanheBottom } from './SanheBottom';
import { SanheStarChip } from './StarChip';
import { shortRowOf } from './starRows';

type SanheCellProps = PalaceCellProps & { layer: LayerKey; nav: NavActions };

export function SanheCell(props: SanheCellProps) {
  const { p, marks, layer, nav, fgHua, onChipRef, zhuanGong } = props;
  // With 11 stars this is 9, so the labels at index 9 and 10 are marked early.
  const shortRow = shortRowOf(p.mainStars.length);
  return (
    <>
      <div className="mp-sanhe-stars">
        {p.mainStars.map((star, i) => (
          <SanheStarChip
            key={i}
            star={star}
            early={i >= shortRow}
            onChipRef={onChipRef}
            fgHua={fgHua?.find((hit) => hit.star === star.name)?.hua}
          />
        ))}
      </div>
      <SanheMiddle p={p} marks={marks} layer={layer} />
      <SanheBottom p={p} marks={marks} layer={layer} nav={nav} />
      {zhuanGong && <span className="mp-zhuangong mp-vertical">{zhuanGong}</span>}
    </>
  );
}

interface SanheHuaRowProps {
  /**
   * The entry at index i belongs to the star at index i; null means that it has no transformation.
   */
  hua: readonly (Hua | null)[];
  layerKey: LayerKey;
}

/**
 * A fixed list rather than `hua` itself, so that a row has six cells even if `hua` is shorter;
 * entries past the sixth are not drawn.
 */
const SIX = [0, 1, 2, 3, 4, 5];

/** The transformations of one layer, under the first six stars. */
function SanheHuaRow({ hua, layerKey }: SanheHuaRowProps) {
  return (
    <div className={`mp-sanhe-hua mp-cell-${layerKey}`}>
      {SIX.map((i) => {
        const key = hua[i];
        return (
          <span key={i} className={key ? 'mp-sanhe-hua-on' : undefined}>
            {key && HUA_TEXT[key]}
          </span>
        );
      })}
    </div>
  );
}

/** The three layers whose transformations stand in a palace, the shown one last. */
const HUA_ROWS: Readonly<Record<Exclude<LayerKey, 'benming'>, readonly LayerKey[]>> = {
  daxian: ['benming', 'daxian', 'liunian'],
  liunian: ['benming', 'daxian', 'liunian'],
  liuyue: ['daxian', 'liunian', 'liuyue'],
  liuri: ['liunian', 'liuyue', 'liuri'],
  liushi: ['liuyue', 'liuri', 'liushi'],
};

interface SanheMiddleProps {
  p: ChartPalace;
  marks: BoardMarks;
  layer: LayerKey;
}

function SanheMiddle({ p, marks, layer }: SanheMiddleProps) {
  // HUA_ROWS has no entry for the natal layer, so this test must come before the lookup. For
  // `liuyue`, the rows are `daxian`, `liunian` and `liuyue`, each read from `p.hua` under its own
  // key.
  if (layer !== 'benming')
    return (
      <div className="mp-sanhe-middle">
        {HUA_ROWS[layer].map((key) => (
          <SanheHuaRow key={key} hua={p.hua[key]} layerKey={key} />
        ))}
        {p.liuYao.length > 0 && (
          <div className="mp-liuyao">
            {p.liuYao.map((star, i) => (
              <span key={i} className={`mp-vertical mp-layer-${star.layer}`}>
                {star.name}
              </span>
            ))}
          </div>
        )}
      </div>
    );
  // The natal layer takes its single row from `shengNianHua` instead of `p.hua`.
  return (
    <div className="mp-sanhe-middle">
      <SanheHuaRow hua={p.shengNianHua} layerKey="benming" />
      <div className="mp-sanhe-tags">
        {p.laiYin && marks.showSanheLaiYin && <span className="mp-laiyin">来因</span>}
        {p.shen && <span className="mp-shen">身宫</span>}
      </div>
      <div className="mp-sanhe-ages">
        <span>流年:{p.liunianAges.join(',')}</span>
        {marks.showXiaoXian && <span>小限:{p.xiaoXianAges.join(',')}</span>}
      </div>
    </div>
  );
}
