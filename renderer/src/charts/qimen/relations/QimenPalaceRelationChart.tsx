/*
 * Draws the parts of one palace and the relations between them as an SVG, with a legend and hints
 * below. The layout is computed first from the palace's detail, the month and the board's
 * settings; bands, card shapes, lines and card texts then paint it in that order, since later SVG
 * elements cover earlier ones. A hidden loop runs beside this: the ruler element measures how much
 * the page's text has grown, and that factor goes back into the layout so that line labels are
 * placed for their real size.
 */
import { configOf, type PalaceDetail, type QimenChart } from '@vondrel/qimen';
import { type CSSProperties, useCallback, useMemo, useState } from 'react';
import { buildQimenPalaceLayout, monthNodeOf } from './layout';
import { LEGEND } from './lineLook';
import { Bands, CardShapes, CardTexts } from './RelationCards';
import { RelationLines } from './RelationLines';
import { RelationText } from './RelationText';
import { centerHintOf } from './relationTexts';
import { MOST_GROWTH, textSizeOf } from './textSize';
import '../relationRoles.css';
import './relations.css';

interface QimenPalaceRelationChartProps {
  chart: QimenChart;
  /**
   * Names the palace in the drawing's label and picks the centre hint, while the cards come from
   * detail, so both must belong to the same palace.
   */
  gong: number;
  detail: PalaceDetail;
  showChangSheng?: boolean;
}

/** The width of the ruler at the usual font size; see relations.css. */
const RULER_PX = 100;

/** How the parts of one palace act on each other. */
export function QimenPalaceRelationChart(props: QimenPalaceRelationChartProps) {
  const { chart, gong, detail, showChangSheng = false } = props;
  const month = useMemo(() => monthNodeOf(chart), [chart]);
  const [growth, setGrowth] = useState(1);
  // Stays the same function between renders, because React would otherwise detach and attach the
  // ref, and with it the observer, each time. The returned function stops the observer when the
  // ruler goes away.
  const followGrowth = useCallback((ruler: HTMLElement) => {
    const observer = new ResizeObserver(([entry]) => {
      const width = entry?.contentRect.width;
      // A ruler 150 px wide gives a growth of 1.5. A width of 0 or a missing entry is ignored, so
      // the last good factor stays.
      if (width) setGrowth(width / RULER_PX);
    });
    observer.observe(ruler);
    return () => observer.disconnect();
  }, []);
  // No width or height is passed, so the layout uses its base canvas and the viewBox leaves the
  // stretching to the browser.
  const layout = useMemo(
    () => buildQimenPalaceLayout({ detail, month, wangShuai: configOf(chart, null), growth }),
    [detail, month, chart, growth],
  );
  const { width, height, empty } = layout;
  const k = layout.scale || 1;
  const cards = { layout, palace: detail.gong, k };
  const centerHint = centerHintOf(chart, gong);
  return (
    <div className="qm-rel">
      <div className="qm-rel-scroll" style={{ '--most-growth': MOST_GROWTH } as CSSProperties}>
        <i ref={followGrowth} className="qm-rel-ruler" />
        <svg
          viewBox={`0 0 ${width} ${height}`}
          role="img"
          aria-label={`${gong}宫 旺衰·生克·刑 关系图`}
        >
          <Bands layout={layout} k={k} />
          <CardShapes {...cards} />
          <RelationLines lines={layout.edges} edges={detail.edges} k={k} />
          <CardTexts {...cards} month={month} showChangSheng={showChangSheng} />
          {empty && (
            <RelationText x={width / 2} y={height - textSizeOf(14, k)} size={12.5} k={k}>
              本宫无关系
            </RelationText>
          )}
        </svg>
      </div>
      <div className="qm-legend">
        <span>关系（线色与粗细取主导关系，多重关系一条线 + 标签列全）：</span>
        {LEGEND.map(({ type, color, width: stroke, dash }) => (
          <span key={type} style={{ color }}>
            <svg viewBox="0 0 22 4" aria-hidden="true">
              <path d="M0 2h22" strokeWidth={Math.min(3, stroke)} strokeDasharray={dash} />
            </svg>
            <b>{type}</b>
          </span>
        ))}
      </div>
      <p className="hint">
        箭头一律由作用方指向被作用方；<b>旺衰 / 空亡 / 伏吟 / 反吟 / 八神不画线</b>
        （只作状态标签） —— 天环（月令）只作用于星/门/干，不作用于宫位本体。
      </p>
      {empty && <p className="hint">本宫无关系（无生克 / 刑墓命中）</p>}
      {centerHint && <p className="hint">{centerHint}</p>}
    </div>
  );
}
