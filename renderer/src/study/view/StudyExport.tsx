import { type RefObject, useMemo } from 'react';
import { useApp } from '../../app';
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
  areNamesakes,
  hasRecast,
  isOn,
  namesIn,
  numbersIn,
  personsOf,
  sentChartOf,
  shownChartsOf,
} from '../cases/sentChart';
import { isFinished, type StudyBubble } from '../conversation/bubbles';
import type { Conversation } from '../conversation/conversation';
import { useDialog } from '../../ui/DialogProvider';
import { exportPlatesOf, hiddenAs, shownAs } from '../report/exportPlates';
import { RECAST_TEXT, useIsRecast } from '../report/useIsRecast';
import { studySystemOption } from '../studySystem';
import type { TranscriptHandle } from './Transcript';
import { useIsWhole } from './useIsWhole';
import { useStoreValue } from './useStoreValue';

interface StudyExportProps {
  conversation: Conversation;
  transcript: RefObject<TranscriptHandle | null>;
  /** The cases of the conversation. The board of the first one is shown before the messages. */
  cases: readonly CaseCtx[];
  /** Further cases of the conversation, which the user interface doesn't show. */
  others?: readonly CaseCtx[];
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
  const { conversation, transcript, cases, others = [], isHidden, title, heading } = props;
  const [studied] = cases;
  const { confirmHarmless } = useDialog();
  const bubbles = useStoreValue(conversation, (state) => state.bubbles);
  // The document takes the charts from the drawn messages.
  const isWhole = useIsWhole(conversation);
  const report = useStoreValue(conversation, (state) => state.report);
  const chatTitle = useStoreValue(conversation, (state) => state.chat?.title);
  // A summary of many charts shows only the first.
  const parties = useMemo(
    () => report?.parties.slice(0, report.mode === 'synastry' ? 2 : 1),
    [report],
  );
  const isRecast = useIsRecast(parties);
  const onScreen = parties ? shownAs(parties[0], props.onScreen) : props.onScreen;
  const { capturePlates, layer } = useChartShot(onScreen);
  const plan = studyPlatePlan(parties ? parties[0] : studied);
  const withoutBoard = isRecast
    ? RECAST_TEXT
    : report && plan.kind === 'none'
      ? '当时的盘没有存下来'
      : undefined;
  const turns = bubbles.filter(isFinished);
  const settings = useApp((app) => keptPlateSettings(app.settings));
  const board = useMemo(() => drawnBoard(studied, settings), [studied, settings]);
  // A report has the boards of which it speaks.
  const { isMixed, change } = chartsIn(report ? [] : turns, board);
  const further = [...cases.slice(1), ...others].filter(caseHasChart).map(sentChartOf);
  const textOf = (isHidden ? numbersIn : namesIn)(turns, [...board, ...further]);

  const confirmBeforeExport = async () => {
    const parts = [change, studied && plateText(studied, cases.length)].filter(Boolean);
    if (parts.length === 0 || !(isMixed || props.mustConfirm)) return true;
    return confirmHarmless(`${parts.join('，')}。继续导出？`, '确认导出的内容');
  };

  const captureCharts = async () => {
    if (plan.kind === 'none' || isRecast) return [];
    if (report && parties && plan.kind !== 'text')
      return capturePlates(exportPlatesOf({ ...report, parties: hiddenAs(isHidden, parties) }));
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
        subtitle={withoutBoard && `没有附盘面：${withoutBoard}`}
        names={studied?.person && [studied.name]}
        defaultName={title}
        heading={heading}
        scene="study"
        chat={
          isWhole
            ? turns.map(({ role, content, charts = [] }) => ({
                role,
                // A report without a question begins with its title, which names the person.
                content:
                  isHidden && report && content === chatTitle ? reportKind(content) : content,
                ...(isMixed && {
                  cases: charts.map((chart) => ({
                    text: textOf(chart),
                    name: personsOf([chart])[0],
                  })),
                }),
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

const reportKind = (title: string): string => title.replace(/：.*/s, '');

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
  const told = shownChartsOf(asked);
  const others = board.filter((each) => !told.some((chart) => isOn(each, chart)));
  const all = [...told, ...others];
  const isMixed = asked.length > 0 && all.length > 1;
  const isChanged = asked.some((turn) => shownChartsOf([turn]).length < all.length);
  return { isMixed, change: isMixed && isChanged && changeText(asked, all) };
}

function changeText(asked: readonly StudyBubble[], all: readonly SentChart[]): string {
  const isOneBirth = new Set(all.map(({ key }) => key)).size === 1;
  if (isOneBirth && hasRecast(all, all)) return '本次会话中途改过排盘规则';
  const isAlways = (chart: SentChart) =>
    asked.every(({ charts = [] }) => charts.some((each) => areNamesakes(each, chart)));
  return all.every(isAlways) ? '会话里有内容说的是另一张盘' : '本次会话中途更换过案例';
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
