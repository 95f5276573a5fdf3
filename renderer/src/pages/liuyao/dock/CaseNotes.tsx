/*
 * Shows the note drawer for the hexagram in the active tab, with the feedback form passed in as
 * its extra part. The tab supplies the uid of the saved case, the case supplies the title, and the
 * chart supplies the facts for the heading and the plate.
 */
import { buildLiuYaoFacts, type LiuYaoChart } from '@vondrel/liuyao';
import { useApp } from '../../../app';
import { NoteDrawer } from '../../../dock/notes/NoteDrawer';
import { captureLiuyaoBoard } from '../../../export/picture/captureBoard';
import { liuyaoHeadingFromFacts } from '../../../export/plates/headings';
import { liuyaoPlateHtml } from '../../../export/plates/plateHtml';
import { useLoading } from '../../../ui/useLoading';
import { activeLiuYaoTab } from '../activeTab';
import { Feedback } from './Feedback';

const UNSAVED_HINT = '当前六爻案例还没有保存。请先点右上角「保存案例」，保存后即可在这里添加批注。';

interface CaseNotesProps {
  chart: LiuYaoChart;
  onClose: () => void;
  flash: (text: string) => void;
}

/** The notes of a hexagram's case, and below them how the matter ended. */
export function CaseNotes(props: CaseNotesProps) {
  const tabId = useApp((app) => app.activeLiuYaoTabId);
  // The key remounts Notes when another tab becomes active, so no state of the previous hexagram
  // carries over.
  return <Notes key={tabId} tabId={tabId} {...props} />;
}

function Notes({ tabId, chart, onClose, flash }: CaseNotesProps & { tabId: string }) {
  // Undefined until the hexagram is saved; then no case is looked up.
  const uid = useApp((app) => activeLiuYaoTab(app)?.savedUid);
  const { value: stored } = useLoading(
    async () => (uid ? desk.liuyao.getCase(uid) : undefined),
    [uid],
    { subjects: ['cases'] },
  );
  // An empty title or a question of blanks also falls through to the next choice, because || is
  // used and not ??.
  const currentTitle = stored?.title || chart.question?.trim() || '六爻卦例';
  const facts = buildLiuYaoFacts(chart);
  return (
    <NoteDrawer
      uid={uid}
      name={currentTitle}
      scopeKey={tabId}
      unsavedHint={UNSAVED_HINT}
      captureCharts={captureLiuyaoBoard}
      plateHtml={() => liuyaoPlateHtml(facts)}
      heading={liuyaoHeadingFromFacts(facts)}
      onClose={onClose}
      extra={<Feedback flash={flash} />}
    />
  );
}
