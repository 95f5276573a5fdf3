/*
 * Shows the list of stored reports and passes a chosen row to the reading of its kind. The button
 * watches only the report of the current mode, but the list watches both, because a row can belong
 * to either. The list is mounted only while it is open, so its hooks, such as the one for Escape,
 * run only then.
 */
import { useState } from 'react';
import { firstClick } from '../../lib/firstClick';
import {
  READING_SCENE,
  type ReadingMode,
  sceneKind,
  storedMoments,
} from '../../study/report/reading';
import { StoredReports } from '../../study/report/StoredReports';
import { useStoredReports } from '../../study/report/useStoredReports';
import { useStoreValue } from '../../study/view/useStoreValue';
import { ListIcon } from '../../ui/icons';
import { useEscape } from '../../ui/useEscape';
import type { ReadingFace } from './useReading';

interface ReportListButtonProps {
  readings: Readonly<Record<ReadingMode, ReadingFace>>;
  mode: ReadingMode;
  onMode: (mode: ReadingMode) => void;
}

const BUSY = '生成中，暂不能打开历史报告';

/** Opens the list of all stored reports, of both kinds. */
export function ReportListButton(props: ReportListButtonProps) {
  const { readings, mode } = props;
  const [isWanted, setOpen] = useState(false);
  const isBusy = useStoreValue(readings[mode].report, (state) => state.isBusy);
  // Derived, so that the list disappears as soon as the report of this mode is being written.
  // `isWanted` stays set meanwhile and counts again when the report is finished.
  const isOpen = isWanted && !isBusy;
  const close = () => setOpen(false);
  return (
    <>
      <button
        type="button"
        className="btn-icon"
        title={isBusy ? BUSY : '历史报告（存在本机）'}
        aria-label="历史报告"
        aria-expanded={isOpen}
        disabled={isBusy}
        onClick={() => setOpen(!isOpen)}
      >
        <ListIcon />
      </button>
      {isOpen && (
        <>
          <div className="ai-chart-mask" onClick={(event) => firstClick(event, close)} />
          <ReportList {...props} onClose={close} />
        </>
      )}
    </>
  );
}

function ReportList({
  readings,
  mode,
  onMode,
  onClose,
}: ReportListButtonProps & { onClose: () => void }) {
  const reports = useStoredReports(READING_SCENE);
  useEscape(onClose);
  const open = useStoreValue(readings[mode].report, (state) => state.chat);
  // Hooks can't be called for each row, so both states are read here and looked up by kind. If a
  // 合盘 is being written while the mode is 'chart', the list can be opened: its 合盘 rows get the
  // `BUSY` title and the others get none.
  const isBusy = {
    chart: useStoreValue(readings.chart.report, (state) => state.isBusy),
    synastry: useStoreValue(readings.synastry.report, (state) => state.isBusy),
  };
  return (
    <section className="pop ai-chart-list" aria-label="历史报告（本机）">
      <header>
        <h3>历史报告（本机）</h3>
        <button type="button" className="link" onClick={reports.reload}>
          刷新
        </button>
        <button type="button" className="link" onClick={onClose}>
          关闭
        </button>
      </header>
      <StoredReports
        reports={reports}
        none="暂无报告"
        open={open}
        kindOf={({ scene }) => (sceneKind(scene) === 'synastry' ? '合盘' : '解析')}
        aboutOf={storedMoments}
        deleteLabel="删除报告"
        busyTitle={({ scene }) => (isBusy[sceneKind(scene)] ? BUSY : undefined)}
        onOpen={(row) => {
          // The kind comes from the row and not from `mode`: a 合盘 row chosen while 解析 is shown
          // switches the panel to 合盘. The list is closed at once, without waiting for the report
          // to load.
          const wanted = sceneKind(row.scene);
          onClose();
          onMode(wanted);
          void readings[wanted].openSession(row);
        }}
        onDelete={(row) => void readings[sceneKind(row.scene)].deleteSession(row)}
      />
    </section>
  );
}
