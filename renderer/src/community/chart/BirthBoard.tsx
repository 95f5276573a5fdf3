import type { FateInfo, PanType } from '@vondrel/bridge';
import { useMemo } from 'react';
import { NatalPlate } from '../../study/pane/NatalPlate';
import { personOfFate } from './attached';

interface BirthBoardProps {
  fate: FateInfo;
  panType: PanType;
  /** The board fills the available space. */
  isWhole?: boolean;
}

/** The natal chart of the person that a topic is about, arranged by the reader's own settings. */
export function BirthBoard({ fate, panType, isWhole = false }: BirthBoardProps) {
  const person = useMemo(() => personOfFate(fate), [fate]);
  const none = <p className="topic-chart-none">暂无出生日期，无法排盘</p>;
  if (!person) return none;
  return (
    <>
      <div className={isWhole ? 'topic-board-whole' : 'study-board-ziwei'}>
        <NatalPlate person={person} panType={panType} compact={!isWhole} none={none} />
      </div>
      <p className="bar topic-chart-clock">按钟表时间排盘（话题不带出生地）</p>
    </>
  );
}
