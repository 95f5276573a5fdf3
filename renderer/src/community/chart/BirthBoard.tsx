import type { FateInfo } from '@vondrel/bridge';
import { useMemo } from 'react';
import { useApp } from '../../app';
import { buildChart } from '../../charts/ziwei/arrange';
import { boardMarksOf } from '../../charts/ziwei/board/boardMarks';
import { ChartPlate } from '../../charts/ziwei/board/ChartPlate';
import { CHAR_TYPE_MAP } from '../../charts/ziwei/plateStyle';
import { DEFAULT_LAYER } from '../../charts/ziwei/types';
import type { PanKind } from '../../settings/types';
import { personOfFate } from './attached';

interface BirthBoardProps {
  fate: FateInfo;
  panType: PanKind;
  /** It fills the room that there is. */
  isWhole?: boolean;
}

/** The natal chart of whoever a topic is about, arranged by the reader's own rules. */
export function BirthBoard({ fate, panType, isWhole = false }: BirthBoardProps) {
  const settings = useApp((app) => app.settings);
  const miaoWang = useApp((app) => app.miaoWangMap);
  const fenxiang = useApp((app) => app.fenxiang);
  const chart = useMemo(() => {
    const person = personOfFate(fate);
    if (!person) return null;
    try {
      return buildChart(person, CHAR_TYPE_MAP[panType], settings, miaoWang);
    } catch (error) {
      console.error('[chart] 排盘失败:', error);
      return null;
    }
  }, [fate, panType, settings, miaoWang]);
  if (!chart) return <p className="topic-chart-none">暂无出生日期，无法排盘</p>;
  return (
    <div className={isWhole ? 'topic-board-whole' : 'topic-board'}>
      <ChartPlate
        className="canvas-area"
        data={chart}
        layer={DEFAULT_LAYER}
        settings={settings}
        fenxiang={fenxiang}
        compact={!isWhole}
        mingpanProps={boardMarksOf(settings, panType)}
      />
    </div>
  );
}
