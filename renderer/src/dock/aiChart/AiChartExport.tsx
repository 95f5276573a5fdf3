/*
 * Prepares what the export menu needs from the report on show: title, subtitle, text and pictures
 * of the charts. The parties come from the report's own `about`, not from the board, which may
 * have moved on since. The board only matters for how the parties are shown, and for those charts
 * that have to be captured from the screen. Pictures are made when the menu calls `captureCharts`,
 * not while rendering.
 */
import { ExportMenu } from '../../export/ExportMenu';
import { captureLiuyaoBoard, captureQimenBoard } from '../../export/picture/captureBoard';
import { useChartShot } from '../../export/picture/useChartShot';
import { composeTitle } from '../../export/plates/composeTitle';
import { liuyaoPlateHtml, qimenPlateHtml } from '../../export/plates/plateHtml';
import { collectChartHtml } from '../../answers/html/collectChartHtml';
import { type CaseCtx, studyCaseSystem } from '../../study/cases/caseCtx';
import { plateKeyOf } from '../../study/cases/plateFollowing';
import { exportPlatesOf, hiddenAs, partyLabel, shownAs } from '../../study/report/exportPlates';
import { RECAST_TEXT, useIsRecast } from '../../study/report/useIsRecast';
import { isPersonSystem, studySystemOption } from '../../study/studySystem';
import { useStoreValue } from '../../study/view/useStoreValue';
import { headingOf } from '../study/panelTexts';
import type { ReadingFace } from './useReading';

interface AiChartExportProps {
  reading: ReadingFace;
  /** The case on the board. */
  currentCase: CaseCtx | null;
}

/** Exports the report that is shown, with the charts that it is about. */
export function AiChartExport({ reading, currentCase }: AiChartExportProps) {
  const { report, textBox } = reading;
  const text = useStoreValue(report, (state) => state.text);
  const about = useStoreValue(report, (state) => state.about);
  const isPair = about?.mode === 'synastry';
  // Empty before there is a report; `first` is then undefined and the system falls back to ziwei.
  const parties = hiddenAs(currentCase?.isHidden, about?.parties ?? []);
  const [first] = parties;
  const { capturePlates, layer } = useChartShot(shownAs(first, currentCase));
  const system = first ? studyCaseSystem(first) : 'ziwei';
  // In a pair, a hidden name is replaced by the label of its place; a single hidden party gives
  // false instead of a name.
  const names = parties.map(({ name, isHidden }, place) =>
    isHidden ? isPair && partyLabel(place) : name,
  );
  const title = composeTitle([`AI ${isPair ? '合盘' : '解析'}`, composeTitle(names, ' × ')]);

  const isRecast = useIsRecast(about?.parties);
  const captureCharts = async () => {
    // For a recast chart the subtitle says why no pictures are attached.
    if (!about || !first || isRecast) return [];
    // These charts are drawn from the report's parties, so it does not matter which board is open.
    if (isPersonSystem(system)) return capturePlates(exportPlatesOf({ ...about, parties }));
    // Boards of this kind can only be captured on screen, which may show another one by now.
    if (plateKeyOf(first) !== plateKeyOf(currentCase)) return [];
    // Whatever is neither a person's chart nor qimen is captured as liuyao.
    return system === 'qimen' ? captureQimenBoard() : captureLiuyaoBoard();
  };
  return (
    <>
      <ExportMenu
        btnTitle="导出解析报告（PDF / HTML / 图片）"
        title={title}
        names={isPersonSystem(system) ? parties.map(({ name }) => name) : []}
        subtitle={[
          ...(isPair ? ['合盘', about.kind] : [studySystemOption(system).label]),
          isRecast && `没有附盘面：${RECAST_TEXT}`,
        ]
          .filter(Boolean)
          .join(' · ')}
        heading={headingOf(first)}
        defaultName={title}
        scene="study"
        chat={text ? [{ role: 'assistant', content: text }] : []}
        captureCharts={captureCharts}
        plateHtml={() => qimenPlateHtml(first?.qimenText) || liuyaoPlateHtml(first?.liuyaoText)}
        collectChartHtml={() => collectChartHtml(textBox.current)}
      />
      {layer}
    </>
  );
}
