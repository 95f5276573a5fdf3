import type { PanType } from '@vondrel/bridge';
import { useApp } from '../../app';
import type { PersonInput } from '../../birth/types';
import { BaziPanel } from '../../charts/bazi/BaziPanel';
import type { ChartData } from '../../charts/ziwei/types';
import type { StudySystem } from '../studySystem';
import { NatalPlate } from './NatalPlate';

export interface StudiedBoard {
  system: StudySystem;
  person?: PersonInput;
  /** Used if the birth is unknown. */
  chart?: ChartData | null;
  panType: PanType;
}

interface PersonBoardProps extends StudiedBoard {
  /** Fills the available room. */
  isWhole?: boolean;
}

const NO_BOARD = <p className="study-pane-none hint">该案例没有可重排的盘面材料</p>;

/** The natal chart of a person in one of their two systems. */
export function PersonBoard({ system, person, chart, panType, isWhole = false }: PersonBoardProps) {
  const settings = useApp((app) => app.settings);
  if (system === 'bazi') {
    return (
      <div className="study-board-bazi">
        {person ? <BaziPanel person={person} settings={settings} /> : NO_BOARD}
      </div>
    );
  }
  return (
    <div className={isWhole ? 'study-board-whole' : 'study-board-ziwei'}>
      <NatalPlate
        person={person}
        chart={chart}
        panType={panType}
        compact={!isWhole}
        none={NO_BOARD}
      />
    </div>
  );
}
