/*
 * Turns the report's state into the props of an export menu: the text becomes one assistant
 * message, and the subtitle counts charts and notes. The chart picture is taken of the first case
 * alone, and not if that case counts as recast; the subtitle then gives the reason for its
 * absence. The HTML of charts is collected from the element in `box` at the time of the export.
 */
import { type RefObject, useMemo } from 'react';
import { collectChartHtml } from '../../../answers/html/collectChartHtml';
import { ExportMenu } from '../../../export/ExportMenu';
import type { useChartShot } from '../../../export/picture/useChartShot';
import { exportPlatesOf } from '../../../study/report/exportPlates';
import type { Report } from '../../../study/report/report';
import { RECAST_TEXT, useIsRecast } from '../../../study/report/useIsRecast';
import { useStoreValue } from '../../../study/view/useStoreValue';
import type { Pattern } from './patternOrder';

interface PatternExportProps extends Pick<ReturnType<typeof useChartShot>, 'capturePlates'> {
  /**
   * Read through `useStoreValue`, so text and title follow a summary that is still being written.
   */
  report: Report<Pattern>;
  /** The element that shows the summary. */
  box: RefObject<HTMLElement | null>;
}

/** Exports the open summary as a document that starts with the first of its charts. */
export function PatternExport({ report, box, capturePlates }: PatternExportProps) {
  const text = useStoreValue(report, (state) => state.text);
  const about = useStoreValue(report, (state) => state.about);
  // `about` may still be missing, and the defaults then give an empty title list and no notes.
  const { names = [], parties = [], first, notes = 0 } = about ?? {};
  // Memoized so that the hook gets the same array until `first` itself changes.
  const isRecast = useIsRecast(useMemo(() => (first ? [first] : []), [first]));
  // Without the birth of then, nobody knows whether the rules have changed or the birth.
  const recast = isRecast && (parties[0]?.reported ? RECAST_TEXT : '当时的盘不同');
  // Charts that are listed without a `first` had none to show. Otherwise this is `recast`, which
  // is false when the chart can be shown, and the subtitle's filter drops it.
  const withoutBoard = parties.length > 0 && !first ? '当时的盘没有存下来' : recast;
  return (
    <ExportMenu
      btnTitle="导出这份多盘总结（PDF / HTML / 图片）"
      title={`多盘规律总结 · ${names.join('、')}`}
      names={names}
      subtitle={[
        `共 ${names.length} 张命盘`,
        notes > 0 && `参考 ${notes} 条批注`,
        withoutBoard && `没有附盘面：${withoutBoard}`,
      ]
        .filter(Boolean)
        .join(' · ')}
      defaultName="多盘规律总结"
      scene="study"
      chat={text ? [{ role: 'assistant', content: text }] : []}
      captureCharts={async () =>
        first && !isRecast ? capturePlates(exportPlatesOf({ mode: 'chart', parties: [first] })) : []
      }
      collectChartHtml={() => collectChartHtml(box.current)}
    />
  );
}
