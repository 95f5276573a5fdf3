import { WarningIcon } from '../../ui/icons';
import type { CaseCtx } from '../cases/caseCtx';
import { RECAST_TEXT, useIsRecast } from './useIsRecast';
import './reportText.css';

interface RecastNoteProps {
  parties: readonly CaseCtx[] | undefined;
  /** The case on the board beside the report. */
  shown: CaseCtx | null;
}

/** Stands above a report whose charts look different by today's rules. */
export function RecastNote({ parties, shown }: RecastNoteProps) {
  return (
    useIsRecast(parties, shown) && (
      <p className="report-warning">
        <WarningIcon /> {RECAST_TEXT}
      </p>
    )
  );
}
