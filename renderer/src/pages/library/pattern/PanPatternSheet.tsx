/*
 * Shows the sheet in which the AI summarizes what several charts have in common, and in which
 * earlier summaries are read again. It works in two modes: with a form for a new summary, where
 * the history can be unfolded, or with the history alone. Both modes share one report store, so a
 * new summary and an opened old one appear in the same text area. The list of stored summaries is
 * separate from that store, and the two are matched by comparing a row with the chat of the
 * report.
 */
import type { StudyChatListRow } from '@vondrel/bridge';
import { useState } from 'react';
import { useChartShot } from '../../../export/picture/useChartShot';
import { isSameRow } from '../../../lib/otherArchive';
import { ReportText } from '../../../study/report/ReportText';
import { StoredReports } from '../../../study/report/StoredReports';
import { useStoredReports } from '../../../study/report/useStoredReports';
import { useFollowEnd } from '../../../study/view/useFollowEnd';
import { useStoreValue } from '../../../study/view/useStoreValue';
import { Modal } from '../../../ui/Modal';
import { PATTERN_LIMIT } from './patternCases';
import { PatternExport } from './PatternExport';
import { PatternRemark } from './PatternRemark';
import { buildPanPatternTitle, PATTERN_SCENE } from './patternOrder';
import { PatternSetup } from './PatternSetup';
import { usePatternReport } from './usePatternReport';
import './pattern.css';

interface PanPatternSheetProps {
  /**
   * In the order in which the user picked them. Pass the same array as long as the sheet is open.
   */
  uids: readonly string[];
  /** Shows only the stored summaries, without the form for a new one. */
  historyOnly?: boolean;
  onClose: () => void;
}

/** What the charts of many persons have in common, in the words of the AI. */
export function PanPatternSheet({ uids, historyOnly = false, onClose }: PanPatternSheetProps) {
  const { report, open, remove } = usePatternReport();
  const reports = useStoredReports(PATTERN_SCENE);
  // Matters only beside the form. In the mode for history alone the list is shown in any case.
  const [showsHistory, setShowsHistory] = useState(historyOnly);
  const isBusy = useStoreValue(report, (state) => state.isBusy);
  const chat = useStoreValue(report, (state) => state.chat);
  const hasText = useStoreValue(report, (state) => state.text !== '');
  const box = useFollowEnd<HTMLDivElement>(useStoreValue(report, (state) => state.asked));
  // Undefined until the list is read, which the texts below show as … instead of a number.
  const count = reports.list?.length;
  // Undefined if the report's chat isn't in the list.
  const openRow = reports.list?.find((row) => isSameRow(row, chat));
  const names = useStoreValue(report, (state) => state.about?.names);
  // The stored title comes first, then one built from the names of the persons, then a fixed text.
  // An empty stored title is passed over too.
  const title = openRow?.title || (names ? buildPanPatternTitle(names) : '多盘总结');
  const { capturePlates, layer } = useChartShot();

  // With the history alone, a click on the open summary closes it. Beside the form, the same click
  // opens it again.
  const toggle = (row: StudyChatListRow) => {
    // The scroll waits until the summary is opened, so that reading starts at the top and not
    // where the previous text was left.
    if (historyOnly && isSameRow(row, chat)) report.clear();
    else void open(row).then(() => box.current?.scrollTo(0, 0));
  };
  // Made once and placed by mode: directly in the side column, or inside the form when the user
  // has unfolded it. After a deletion the list is read again, which also brings the count up to
  // date.
  const history = (
    <div className="pattern-list">
      <h3>历史总结（本机）</h3>
      <StoredReports
        reports={reports}
        none="暂无历史总结"
        open={chat}
        titleOf={(row) =>
          `${row.title || '未命名'}${historyOnly && isSameRow(row, chat) ? '（再点收起）' : ''}`
        }
        deleteLabel="删除这份总结"
        busyTitle={() => (isBusy ? '正在总结，暂不能打开或删除' : undefined)}
        onOpen={toggle}
        onDelete={(row) => void remove(row).then(reports.reload)}
      />
    </div>
  );
  return (
    <>
      <Modal
        title={historyOnly ? '多盘总结历史' : '多盘规律总结'}
        width={1040}
        // Once there is a summary, closing loses no input: the question has been answered.
        keepsEntries={hasText}
        onClose={onClose}
      >
        <div className="pattern">
          <aside className="pattern-side">
            <header className="pattern-head">
              <span className="hint">
                {historyOnly
                  ? `本机共 ${count ?? '…'} 份 · 只存本机，不上传`
                  : `已选 ${uids.length} 人 · 单次最多 ${PATTERN_LIMIT} 张`}
              </span>
              {!historyOnly && (
                <button
                  type="button"
                  className="link"
                  title="查看本机历史总结"
                  aria-expanded={showsHistory}
                  onClick={() => setShowsHistory(!showsHistory)}
                >
                  历史总结（{count ?? '…'}）
                </button>
              )}
            </header>
            {historyOnly ? (
              history
            ) : (
              <PatternSetup uids={uids} report={report} history={showsHistory && history} />
            )}
          </aside>
          <section className="pattern-main" aria-label="总结正文">
            {(hasText || isBusy) && (
              <header className="pattern-head">
                <b title={title}>{title}</b>
                {historyOnly ? (
                  <button
                    type="button"
                    className="link"
                    title={isBusy ? '已收到的内容会保存' : '收起正文，回到列表'}
                    onClick={isBusy ? report.stop : report.clear}
                  >
                    {isBusy ? '停止生成' : '收起'}
                  </button>
                ) : (
                  <PatternExport report={report} box={box} capturePlates={capturePlates} />
                )}
              </header>
            )}
            <div ref={box} className="pattern-scroll">
              <PatternRemark report={report} />
              <ReportText
                report={report}
                empty={emptyText(historyOnly, count)}
                waiting="正在总结…"
              />
            </div>
          </section>
        </div>
      </Modal>
      {/* A chart that is captured as a picture is drawn over the window. Inside the sheet it
          would be hidden together with that. */}
      {layer}
    </>
  );
}

/** `count` is undefined until the stored summaries are read. */
function emptyText(historyOnly: boolean, count: number | undefined): string {
  // Beside the form the hint is about starting a summary, whatever the history holds.
  if (!historyOnly) return '点「开始总结」生成：共同规律 / 共性清单 / 差异对照 / 存疑与建议。';
  // Stays empty while the list is being read, since the text for an empty history could turn out
  // wrong a moment later.
  if (count === undefined) return '';
  // A count of 0 means that the list has been read and is empty, unlike undefined above.
  return count > 0
    ? '点一条总结查看全文（再点一次可收起）。'
    : '生成过多盘总结后，这里会列出本机的历史，可随时回看与删除。';
}
