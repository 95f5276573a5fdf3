import { WarningIcon } from '../../ui/icons';
import type { CaseCtx } from '../cases/caseCtx';
import { RECAST_TEXT, useIsRecast } from './useIsRecast';
import './reportText.css';

/** Stands above a report whose charts look different by today's rules. */
export function RecastNote({ parties }: { parties: readonly CaseCtx[] | undefined }) {
  return (
    useIsRecast(parties) && (
      <p className="report-warning">
        <WarningIcon /> {RECAST_TEXT}
      </p>
    )
  );
}
