import { type RefObject, useMemo } from 'react';
import { useApp, useReadApp } from '../../app';
import { keptPlateSettings } from '../../charts/plateSettings';
import { ExportMenu } from '../../export/ExportMenu';
import { captureLiuyaoBoard, captureQimenBoard } from '../../export/picture/captureBoard';
import { useChartShot } from '../../export/picture/useChartShot';
import type { PlateSettings } from '../../settings/types';
import type { ExportHeading } from '../../export/plates/headings';
import { liuyaoPlateHtml, qimenPlateHtml } from '../../export/plates/plateHtml';
import { type PlatePlan, studyPlatePlan } from '../../export/plates/studyPlatePlan';
import type { SentChart } from '@vondrel/bridge';
import { type CaseCtx, caseHasChart, studyCaseSystem } from '../cases/caseCtx';
import { buildCasePayload } from '../cases/makeCase';
import {
  areSameCharts,
  chartsOf,
  hasRecast,
  namesIn,
  numbersIn,
  sentChartOf,
} from '../cases/sentChart';
import { isFinished, type StudyBubble } from '../conversation/bubbles';
import type { Conversation } from '../conversation/conversation';
import { useDialog } from '../../ui/DialogProvider';
import { exportPlatesOf, hiddenAs } from '../report/exportPlates';
import { restoreSessionCases } from '../report/reading';
import { studySystemOption } from '../studySystem';
import type { TranscriptHandle } from './Transcript';
import { useIsWhole } from './useIsWhole';
import { useStoreValue } from './useStoreValue';

interface StudyExportProps {
  conversation: Conversation;
  transcript: RefObject<TranscriptHandle | null>;
  /** The cases of the conversation. The board of the first one is shown before the messages. */
  cases: readonly CaseCtx[];
  /** The case as the board on screen shows it, if it is there. */
  onScreen?: CaseCtx | null;
  /** The user has hidden the persons of the boards. */
  isHidden?: boolean;
  title: string;
  /** Replaces the title inside the document. */
  heading?: ExportHeading;
  /** Asks before each export whether it is about the right case. */
  mustConfirm?: boolean;
}

/** Exports the finished messages and their charts as a document. */
export function StudyExport(props: StudyExportProps) {
  const { conversation, transcript, cases, onScreen, isHidden, title, heading } = props;
  const [studied] = cases;
  const readApp = useReadApp();
  const { confirmHarmless } = useDialog();
  const bubbles = useStoreValue(conversation, (state) => state.bubbles);
  // The document takes the charts from the drawn messages.
  const isWhole = useIsWhole(conversation);
  const { capturePlates, layer } = useChartShot(onScreen);
  const plan = studyPlatePlan(studied);
  const turns = bubbles.filter(isFinished);
  const settings = useApp((app) => keptPlateSettings(app.settings));
  const board = useMemo(() => drawnBoard(studied, settings), [studied, settings]);
  const { isMixed, change } = chartsIn(turns, board);
  const nameOf = (isHidden ? numbersIn : namesIn)(turns, board);

  const confirmBeforeExport = async () => {
    const parts = [change, studied && plateText(studied, cases.length)].filter(Boolean);
    if (parts.length === 0 || !(isMixed || props.mustConfirm)) return true;
    return confirmHarmless(`${parts.join('，')}。继续导出？`, '确认导出的内容');
  };

  const captureCharts = async () => {
    const { isReport, chat } = conversation.get();
    const row = isReport && chat ? await desk.chatHistory.get(chat.id) : null;
    const reading = row && (await restoreSessionCases(row, readApp()));
    if (reading?.mode === 'synastry') {
      const parties = hiddenAs(isHidden, reading.parties);
      return capturePlates(exportPlatesOf({ ...reading, parties }));
    }
    if (plan.kind === 'none') return [];
    if (plan.kind !== 'text') {
      const { kind: system, uid, name, person } = plan;
      const chart = plan.kind === 'ziwei' ? plan.chart : undefined;
      const { bornDate, isStepped } = studied ?? {};
      return capturePlates([{ uid, name, system, person, chart, bornDate, isStepped, isHidden }]);
    }
    if (!onScreen) return [];
    return plan.system === 'qimen' ? captureQimenBoard() : captureLiuyaoBoard();
  };
  return (
    <>
      <ExportMenu
        title={title}
        names={studied?.person && [studied.name]}
        defaultName={title}
        heading={heading}
        scene="study"
        chat={
          isWhole
            ? turns.map(({ role, content, charts = [] }) => ({
                role,
                content,
                ...(isMixed && { cases: charts.map(nameOf) }),
              }))
            : []
        }
        captureCharts={captureCharts}
        plateHtml={() => plateHtmlOf(plan)}
        collectChartHtml={() => transcript.current?.collectChartHtml(bubbles) ?? []}
        confirmBeforeExport={confirmBeforeExport}
      />
      {layer}
    </>
  );
}

/** The chart that the document shows. Pictures of 八字 boards are drawn by today's rules. */
function drawnBoard(studied: CaseCtx | undefined, settings: PlateSettings): readonly SentChart[] {
  if (!studied || !caseHasChart(studied)) return [];
  const isBazi = studyCaseSystem(studied) === 'bazi' && studied.person;
  const rules = { settings, miaoWangMap: {} };
  const drawn = isBazi ? buildCasePayload(studied.person, 'bazi', rules) : {};
  return [sentChartOf({ ...studied, ...drawn })];
}

/** Whose charts the messages and the board of a document show. */
function chartsIn(turns: readonly StudyBubble[], board: readonly SentChart[]) {
  const asked = turns.filter(({ charts = [] }) => charts.length > 0);
  const all = chartsOf([...asked, { charts: board }]);
  const isOther = asked.length > 0 && all.length > chartsOf(asked).length;
  const isChanged =
    isOther || asked.some(({ charts = [] }) => !areSameCharts(charts, asked[0]?.charts ?? []));
  const isOneBirth = new Set(all.map(({ key }) => key)).size === 1;
  return {
    isMixed: asked.length > 0 && all.length > 1,
    change:
      isChanged &&
      (isOneBirth && hasRecast(all, all) ? '本次会话中途改过排盘规则' : '本次会话中途更换过案例'),
  };
}

function plateText(studied: CaseCtx, count: number): string {
  const { label } = studySystemOption(studyCaseSystem(studied));
  const others = count > 1 ? `（另带 ${count - 1} 张案例，盘面以主案例为准）` : '';
  return `将导出「${studied.name}」的${label}盘面信息${others}`;
}

function plateHtmlOf(plan: PlatePlan): string {
  if (plan.kind !== 'text') return '';
  return plan.system === 'qimen' ? qimenPlateHtml(plan.text) : liuyaoPlateHtml(plan.text);
}
