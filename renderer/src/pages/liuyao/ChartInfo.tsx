/*
 * Shows the facts of a hexagram and, below them, its 神煞 as names with values. A dash stands in for
 * an empty 旬空, and the changed hexagram is left out if there is none. `ShenShaLine` keeps its own
 * state for whether the list is unfolded.
 */
import { type LiuYaoChart, xunKongOf } from '@vondrel/liuyao';
import { useMemo, useState } from 'react';
import { ganZhiOf, guaPlace, movingNames } from './guaTexts';
import { ABSENT, shenShaAll } from './shenSha';
import './info.css';

/** When the hexagram was cast, what moves, and its 神煞. */
export function ChartInfo({ chart }: { chart: LiuYaoChart }) {
  const { timeInfo, bianGua } = chart;
  return (
    <div className="bar selectable ly-info">
      <p className="ly-facts">
        <span>
          时间：<b>{timeInfo.solar}</b>（{timeInfo.lunar}）
        </span>
        <span>
          干支：<b>{ganZhiOf(chart)}</b>（旬空 {xunKongOf(timeInfo).join('') || '—'}）
        </span>
        <span>
          月建：<b>{timeInfo.monthJian}</b>
        </span>
        <span>
          日辰：<b>{timeInfo.dayChen}</b>
        </span>
        <span>
          动爻：<b>{movingNames(chart)}</b>
        </span>
        {bianGua && (
          <span>
            变卦：<b>{bianGua.name}</b>（{guaPlace(bianGua)}）
          </span>
        )}
      </p>
      <ShenShaLine chart={chart} />
    </div>
  );
}

/**
 * With 20 items, 16 are shown and the button reveals the other 4; with exactly 16 there is no
 * button.
 */
const SHOWN_AT_FIRST = 16;

function ShenShaLine({ chart }: { chart: LiuYaoChart }) {
  // Worked out again for another chart object, but not when the user unfolds the list.
  const items = useMemo(() => shenShaAll(chart), [chart]);
  const [isWhole, setWhole] = useState(false);
  // Must stay below the hooks, since React needs the same hooks to run in every render.
  if (items.length === 0) return null;
  return (
    <p className="ly-shensha">
      神煞：
      {(isWhole ? items : items.slice(0, SHOWN_AT_FIRST)).map(({ name, value }) =>
        value === ABSENT ? (
          <span
            key={name}
            className="ly-absent"
            title={`${name}不上卦（本卦六爻中无此地支），故为「无」`}
          >
            {`${name}--${value}`}
          </span>
        ) : (
          <span key={name}>{`${name}--${value}`}</span>
        ),
      )}
      {items.length > SHOWN_AT_FIRST && (
        <button type="button" className="link" onClick={() => setWhole(!isWhole)}>
          {isWhole ? '收起' : '更多'}
        </button>
      )}
    </p>
  );
}
