import type { RefObject } from 'react';
import { ExportMenu } from '../../export/ExportMenu';
import { captureLiuyaoBoard, captureQimenBoard } from '../../export/picture/captureBoard';
import { useChartShot } from '../../export/picture/useChartShot';
import type { ExportHeading } from '../../export/plates/headings';
import { liuyaoPlateHtml, qimenPlateHtml } from '../../export/plates/plateHtml';
import { type PlatePlan, studyPlatePlan } from '../../export/plates/studyPlatePlan';
import type { CaseCtx } from '../cases/caseCtx';
import { isFinished } from '../conversation/bubbles';
import type { Conversation } from '../conversation/conversation';
import type { TranscriptHandle } from './Transcript';
import { useIsWhole } from './useIsWhole';
import { useStoreValue } from './useStoreValue';

interface StudyExportProps {
  conversation: Conversation;
  transcript: RefObject<TranscriptHandle | null>;
  /** The case of the conversation. Its board is shown before the messages. */
  studied: CaseCtx | undefined;
  /** The board of the case is on screen, so it can be captured there. */
  isOnScreen?: boolean;
  title: string;
  /** Replaces the title inside the document. */
  heading?: ExportHeading;
  confirmBeforeExport?: () => Promise<boolean>;
}

/** Exports the finished messages and their charts as a document. */
export function StudyExport(props: StudyExportProps) {
  const { conversation, transcript, studied, isOnScreen = false, title, heading } = props;
  const bubbles = useStoreValue(conversation, (state) => state.bubbles);
  // The document takes the charts from the drawn messages.
  const isWhole = useIsWhole(conversation);
  const { capturePlates, layer } = useChartShot(isOnScreen ? studied : null);
  const plan = studyPlatePlan(studied);

  const captureCharts = async () => {
    if (plan.kind === 'none') return [];
    if (plan.kind !== 'text') {
      const { kind: system, uid, name, person } = plan;
      const chart = plan.kind === 'ziwei' ? plan.chart : undefined;
      return capturePlates([{ uid, name, system, person, chart, bornDate: studied?.bornDate }]);
    }
    if (!isOnScreen) return [];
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
        chat={isWhole ? bubbles.filter(isFinished) : []}
        captureCharts={captureCharts}
        plateHtml={() => plateHtmlOf(plan)}
        collectChartHtml={() => transcript.current?.collectChartHtml(bubbles) ?? []}
        confirmBeforeExport={props.confirmBeforeExport}
      />
      {layer}
    </>
  );
}

function plateHtmlOf(plan: PlatePlan): string {
  if (plan.kind !== 'text') return '';
  return plan.system === 'qimen' ? qimenPlateHtml(plan.text) : liuyaoPlateHtml(plan.text);
}
