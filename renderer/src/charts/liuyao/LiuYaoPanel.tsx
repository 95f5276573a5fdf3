/*
 * Lays out a hexagram in rows, one for each line, with a further column for the changed hexagram
 * if there is one. The panel takes the changed lines from bianYaoListOf and pairs them with the
 * cast ones by `pos`, not by index. What a row receives as `changed` decides its shape: a line, an
 * empty cell or no cell. The selection is held by the caller: a click reports `pos` through
 * onSelectYao, and selectedPos comes back as a prop.
 */
import type { GuaInfo, LiuYaoChart, YaoRecord } from '@vondrel/liuyao';
import { useMemo } from 'react';
import { firstClick } from '../../lib/firstClick';
import { bianYaoListOf } from './bianYaoList';
import { YaoGraphic, YaoLabel } from './YaoLabel';

interface LiuYaoPanelProps {
  chart: LiuYaoChart;
  showNaYin?: boolean;
  selectedPos?: number | undefined;
  /** If absent, lines cannot be selected. */
  onSelectYao?: (pos: number) => void;
}

/** A hexagram line by line, and beside it the one that it changes into. */
export function LiuYaoPanel(props: LiuYaoPanelProps) {
  const { chart, showNaYin = false, selectedPos, onSelectYao } = props;
  const { benGua, bianGua, yaoList } = chart;
  // A stored chart may lack these lines, and then they are derived here; the memo repeats that
  // only for another chart object.
  const changed = useMemo(() => bianYaoListOf(chart), [chart]);
  return (
    <div className={bianGua ? 'ly-board' : 'ly-board ly-static'}>
      <div className="ly-row ly-head">
        <span>六神</span>
        <GuaTitle gua={benGua} />
        {bianGua && <GuaTitle gua={bianGua} />}
      </div>
      {yaoList.toReversed().map((yao) => (
        <YaoRow
          key={yao.pos}
          yao={yao}
          changed={bianGua && changed.find(({ pos }) => pos === yao.pos)}
          showNaYin={showNaYin}
          isSelected={yao.pos === selectedPos}
          onSelect={onSelectYao}
        />
      ))}
    </div>
  );
}

/**
 * An empty heChong adds neither text nor hyphen inside the brackets.
 */
function GuaTitle({ gua }: { gua: GuaInfo }) {
  return (
    <span>
      <b>{`${gua.name}(${gua.gong}${gua.heChong && `-${gua.heChong}`})`}</b>
      <small>{gua.gongSeqName}</small>
    </span>
  );
}

interface YaoRowProps {
  yao: YaoRecord;
  /**
   * Null if the hexagram has no moving line; undefined if a stored chart does not tell the changed
   * line.
   */
  changed: YaoRecord | null | undefined;
  showNaYin: boolean;
  isSelected: boolean;
  onSelect: ((pos: number) => void) | undefined;
}

function YaoRow({ yao, changed, showNaYin, isSelected, onSelect }: YaoRowProps) {
  const { pos, fuShen } = yao;
  // Shared by both forms of the row below. Null in `changed` drops the last cell, while undefined
  // leaves it empty, so that the row keeps as many cells as the head.
  const cells = (
    <>
      <span className="ly-minor">{yao.liuShen}</span>
      <span className="ly-cell">
        <Yao yao={yao} showNaYin={showNaYin} />
        <span className="ly-moving">{yao.moving && (yao.yin ? '×' : '○')}</span>
        {fuShen && (
          <span className="ly-fushen">
            {`↑ 伏神：${fuShen.liuQin}${fuShen.ganZhi}${fuShen.wuxing}`}
          </span>
        )}
      </span>
      {changed !== null && (
        <span className="ly-cell">{changed && <Yao yao={changed} showNaYin={showNaYin} />}</span>
      )}
    </>
  );
  const title = `${yao.liuQin}${yao.ganZhi}${yao.wuxing}（${yao.wangShuai || '—'}）${yao.kong ? ' 旬空' : ''}`;
  // Without a handler the row is a plain div, which takes no keyboard focus and reports no pressed
  // state.
  if (!onSelect) {
    return (
      <div className="ly-row" title={title}>
        {cells}
      </div>
    );
  }
  return (
    <button
      type="button"
      className="ly-row"
      title={title}
      aria-pressed={isSelected}
      onClick={(event) => firstClick(event, () => onSelect(pos))}
    >
      {cells}
    </button>
  );
}

/**
 * 世 wins if both flags are set. `kong || undefined` omits the attribute for false, where React
 * would otherwise write data-kong="false".
 */
function Yao({ yao, showNaYin }: { yao: YaoRecord; showNaYin: boolean }) {
  const { yin, kong, isShi, isYing } = yao;
  return (
    <span className="ly-yao">
      <YaoLabel y={yao} showNaYin={showNaYin} />
      <span className="ly-graphic" data-kong={kong || undefined}>
        <YaoGraphic yin={yin} />
        <span className={isShi ? 'ly-shi' : 'ly-ying'}>{isShi ? '世' : isYing && '应'}</span>
      </span>
    </span>
  );
}
