/*
 * Compares the charts a summary was written about with those its persons have today, and shows a
 * warning if they differ. The parties come from the report, the present births from the database.
 * A changed birth is reported by chart, and takes precedence over the general remark that charts
 * are recast.
 */
import { useMemo } from 'react';
import { useReadApp } from '../../../app';
import type { CaseCtx } from '../../../study/cases/caseCtx';
import { caseOfPerson } from '../../../study/cases/makeCase';
import { isOtherBeside, reportedChartOf, sentChartOf } from '../../../study/cases/sentChart';
import type { Report } from '../../../study/report/report';
import { RECAST_TEXT, useIsRecast } from '../../../study/report/useIsRecast';
import { useStoreValue } from '../../../study/view/useStoreValue';
import { WarningIcon } from '../../../ui/icons';
import { useLoading } from '../../../ui/useLoading';
import { WithNames } from '../../../ui/WithNames';
import type { Pattern } from './patternOrder';

/**
 * One shared array, because a new one at each render would change the dependencies of the hooks
 * below.
 */
const NOBODY: readonly CaseCtx[] = [];

/** Stands above a summary that speaks of other charts than its persons have today. */
export function PatternRemark({ report }: { report: Report<Pattern> }) {
  const parties = useStoreValue(report, ({ about }) => about?.parties) ?? NOBODY;
  const isRecast = useIsRecast(parties);
  const changed = useChanged(parties);
  // False if nothing has changed, and the component then renders nothing.
  const text =
    changed.length > 0 ? `当时的盘不同，总结说的是 ${changed.join('、')}` : isRecast && RECAST_TEXT;
  return (
    text && (
      <p className="report-warning">
        <WarningIcon /> <WithNames text={text} names={parties.map(({ name }) => name)} />
      </p>
    )
  );
}

/** The charts of persons who have another birth by now. */
function useChanged(parties: readonly CaseCtx[]): string[] {
  const readApp = useReadApp();
  const { value: present } = useLoading(
    () =>
      Promise.all(
        parties.map(async ({ uid, name }) => {
          // A party without a uid can't be looked up, and is treated like a person who has no row.
          const row = uid ? await desk.db.getPerson(uid) : null;
          // The name of then replaces the present one, so a renamed person is still calculated
          // under the old name. The one-element or empty array keeps the results in step with
          // `parties`.
          return row ? [sentChartOf(caseOfPerson({ ...row, name }, 'ziwei', readApp()))] : [];
        }),
      ),
    [parties, readApp],
    { subjects: ['persons'] },
  );
  return useMemo(
    () =>
      parties.flatMap((party, place) => {
        const then = reportedChartOf(party);
        // Both lists share the index `place`. While the present charts are loading, the comparison
        // gets an empty list.
        return isOtherBeside(then, present?.[place] ?? []) ? [then.label ?? then.cited] : [];
      }),
    [parties, present],
  );
}
