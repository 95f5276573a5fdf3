/*
 * Shows the recently opened charts and opens one again on a click. A snapshot supplies only the
 * name, the kind of chart and its style; the birth data are read from the database at the click,
 * because the person may have been edited or deleted since. Missing birth data and failures end in
 * a dialog instead of a new tab.
 */
import { errMsg, type SnapshotRow } from '@vondrel/bridge';
import { PageLink, useActions, useReadApp } from '../../app';
import { localTime } from '../../lib/localTime';
import { birthOfRow } from '../../birth/personInput';
import { PAN_TYPE_TEXT } from '../../charts/ziwei/plateStyle';
import { useDialog } from '../../ui/DialogProvider';
import { EmptyState, LoadingState } from '../../ui/EmptyState';
import { bornText } from '../list/archiveItems';
import { noBirthText } from '../open/noBirthText';
import './RecentList.css';

/** Recently opened charts, newest first. `snapshots` is undefined while they load. */
export function RecentList({ snapshots }: { snapshots: readonly SnapshotRow[] | undefined }) {
  // This hook must run before the early returns, since React needs the same hooks in the same
  // order on every render.
  const reopen = useReopen();
  if (!snapshots) return <LoadingState />;
  if (snapshots.length === 0) return <EmptyState text={NOTHING} />;
  return (
    <ul className="recent-list">
      {snapshots.map((snapshot) => (
        <li key={snapshot.personUid}>
          <button type="button" className="recent-row" onClick={() => void reopen(snapshot)}>
            <span className="recent-name" title={snapshot.name ?? ''} translate="no">
              {snapshot.name}
            </span>
            <span className="recent-meta">{metaOf(snapshot)}</span>
            <span className="recent-time">{localTime(snapshot.updateTime).slice(5, 16)}</span>
            <span className="recent-open">打开 →</span>
          </button>
        </li>
      ))}
    </ul>
  );
}

const NOTHING = (
  <>
    暂无最近打开记录——在
    <PageLink page="chart" className="btn btn-primary recent-link">
      排盘工作台
    </PageLink>
    打开命盘后会记录在这里
  </>
);

/** The details of a row. Only Zi Wei charts have a style. */
function metaOf(snapshot: SnapshotRow): string {
  const { shushuId, panType } = snapshot;
  // Any kind other than `char8` is labelled as Zi Wei, and a missing style as `sihua`. `useReopen`
  // has the same default style, so the label agrees with the chart that opens.
  const chart = shushuId === 'char8' ? ['八字'] : ['紫微', PAN_TYPE_TEXT[panType || 'sihua']];
  // Empty parts are dropped, so that no separator is left without text beside it.
  return [bornText(snapshot), ...chart].filter(Boolean).join(' · ');
}

/** Opens the chart in the style in which it was last shown, with the current birth data. */
function useReopen(): (snapshot: SnapshotRow) => Promise<void> {
  const { addTab, setPage } = useActions();
  const readApp = useReadApp();
  const { alert } = useDialog();
  return async ({ personUid, name, shushuId, panType }) => {
    // The page is noted before the database is asked, to be compared after the wait.
    const { page } = readApp();
    try {
      const row = await desk.db.getPerson(personUid);
      if (!row) return await alert('这份档案已被删除，无法打开。');
      const person = birthOfRow(row);
      if (!person) return await alert(noBirthText(row.name));
      // Reached only with a usable birth, so a tab never opens without `person`.
      addTab({
        name,
        uid: personUid,
        shushu: shushuId || 'ziwei',
        panType: panType || 'sihua',
        person,
        origHour: person.hour,
      });
      // If the user has changed the page meanwhile, it stays.
      if (readApp().page === page) setPage('chart');
    } catch (error) {
      // The click handler ignores the promise, so a failure has to be reported here or the user
      // would see nothing.
      await alert(`打开失败：${errMsg(error)}`);
    }
  };
}
