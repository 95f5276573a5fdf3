import { useMemo } from 'react';
import { useApp } from '../../app';
import type { PersonInput } from '../../birth/types';
import { BaziPanel } from '../../charts/bazi/BaziPanel';
import { buildChart } from '../../charts/ziwei/arrange';
import { boardMarksOf } from '../../charts/ziwei/board/boardMarks';
import { ChartPlate } from '../../charts/ziwei/board/ChartPlate';
import { CHAR_TYPE_MAP } from '../../charts/ziwei/plateStyle';
import { type ChartData, DEFAULT_LAYER } from '../../charts/ziwei/types';
import type { PanKind } from '../../settings/types';
import type { StudySystem } from '../studySystem';

export interface StudiedBoard {
  system: StudySystem;
  person?: PersonInput;
  /** For when the birth is not known. */
  chart?: ChartData | null;
  panType: PanKind;
}

interface PersonBoardProps extends StudiedBoard {
  /** It fills the room that there is. */
  isWhole?: boolean;
}

/** The natal chart of a person in one of their two systems. */
export function PersonBoard({ system, person, chart, panType, isWhole = false }: PersonBoardProps) {
  const settings = useApp((app) => app.settings);
  const miaoWang = useApp((app) => app.miaoWangMap);
  const fenxiang = useApp((app) => app.fenxiang);
  const data = useMemo(() => {
    if (!person || system === 'bazi') return chart;
    try {
      return buildChart(person, CHAR_TYPE_MAP[panType], settings, miaoWang);
    } catch (error) {
      console.warn('[ChartFloatingWindow] 排盘失败:', error);
      return chart;
    }
  }, [person, chart, system, panType, settings, miaoWang]);

  if (system === 'bazi') {
    return (
      <div className="study-board-bazi">
        {person && <BaziPanel person={person} settings={settings} />}
      </div>
    );
  }
  return (
    <div className={isWhole ? 'study-board-whole' : 'study-board-ziwei'}>
      {data && (
        <ChartPlate
          className="canvas-area"
          data={data}
          layer={DEFAULT_LAYER}
          settings={settings}
          fenxiang={fenxiang}
          compact={!isWhole}
          mingpanProps={boardMarksOf(settings, panType)}
        />
      )}
    </div>
  );
}
