/*
 * Chooses what to draw for a topic and hands it to `TopicPane` in two sizes. A readable saved case
 * comes first, then the birth, and with neither there is no pane. If drawing the case fails,
 * `isBroken` rules it out and the next render falls back to the birth.
 */
import type { ConsultDetail, PanType } from '@vondrel/bridge';
import { memo, useMemo, useState } from 'react';
import { useApp } from '../../app';
import { readSetting } from '../../settings/table';
import { StyleSwitch } from '../../study/pane/StyleSwitch';
import { Drawable } from '../../ui/Drawable';
import { chartTitle, readSnapshot } from './attached';
import { BirthBoard } from './BirthBoard';
import { CaseBoard } from './CaseBoard';
import { TopicPane } from './TopicPane';
import './chart.css';

/** The chart attached to a topic: a saved case, or else a birth. */
export const TopicChart = memo(function TopicChart({ detail }: { detail: ConsultDetail }) {
  const { fateInfo, caseType, caseJson } = detail;
  const settingsReady = useApp((app) => app.settingsReady);
  const storedType = useApp((app) => readSetting(app.settings, 'mingpan.type'));
  const [chosen, setChosen] = useState<PanType | null>(null);
  const [isBroken, setIsBroken] = useState(false);
  // The first value comes from the settings. A later change there doesn't affect an open topic.
  if (settingsReady && !chosen) setChosen(storedType);
  // Used until the settings are ready, when the stored type is adopted once.
  const panType = chosen ?? 'sihua';

  // Parses again only if the type or the text changes, so a reload with equal texts keeps the same
  // snapshot object.
  const read = useMemo(() => readSnapshot(caseType, caseJson), [caseType, caseJson]);
  const snapshot = isBroken ? null : read;
  // Has to come after the hooks above, which must run on each render.
  if (!snapshot && !fateInfo) return null;

  const boardOf = (isWhole: boolean) =>
    snapshot ? (
      <Drawable board={snapshot} onBroken={() => setIsBroken(true)}>
        <CaseBoard snapshot={snapshot} />
      </Drawable>
    ) : (
      fateInfo && <BirthBoard fate={fateInfo} panType={panType} isWhole={isWhole} />
    );
  return (
    <TopicPane
      key={snapshot ? 'case' : 'birth'}
      title={chartTitle(detail, snapshot)}
      name={fateInfo?.fateName ?? ''}
      styles={!snapshot && <StyleSwitch value={panType} onChange={setChosen} />}
      board={boardOf(false)}
      wholeBoard={boardOf(true)}
    />
  );
});
