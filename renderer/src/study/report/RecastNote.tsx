import { useMemo } from 'react';
import { WarningIcon } from '../../ui/icons';
import { WithNames } from '../../ui/WithNames';
import type { CaseCtx } from '../cases/caseCtx';
import {
  haveTwoUids,
  isOn,
  isOtherBeside,
  personsOf,
  reportedChartOf,
  sentChartOf,
} from '../cases/sentChart';
import { RECAST_TEXT, useIsRecast } from './useIsRecast';
import './reportText.css';

interface RecastNoteProps {
  parties: readonly CaseCtx[] | undefined;
  /** The case on the board beside the report. */
  shown: CaseCtx | null;
}

/** Stands above a report that speaks of other charts than those which its names have today. */
export function RecastNote({ parties, shown }: RecastNoteProps) {
  const isRecast = useIsRecast(parties, shown);
  const other = useMemo(() => {
    const board = shown && sentChartOf(shown);
    const charts = (parties ?? []).map(reportedChartOf);
    if (!board || charts.some((chart) => isOn(board, chart))) return undefined;
    return charts.find((chart) => isOtherBeside(chart, [board]));
  }, [parties, shown]);
  const isChanged = other && shown && !haveTwoUids(other, shown);
  const text = other
    ? `${isChanged ? '当时的盘不同，' : ''}报告说的是 ${other.label}`
    : isRecast && RECAST_TEXT;
  return (
    text && (
      <p className="report-warning">
        <WarningIcon /> <WithNames text={text} names={other ? personsOf([other]) : []} />
      </p>
    )
  );
}
