import type { Ref } from 'react';
import { Markdown } from '../../answers/markdown/Markdown';
import { WarningIcon } from '../../ui/icons';
import { useStoreValue } from '../view/useStoreValue';
import type { Report } from './report';
import './reportText.css';

interface ReportTextProps<About> {
  ref?: Ref<HTMLElement>;
  report: Report<About>;
  /** Shown without a report, and until its first word. */
  empty: string;
  waiting: string;
}

export function ReportText<About>({ ref, report, empty, waiting }: ReportTextProps<About>) {
  const text = useStoreValue(report, (state) => state.text);
  const isBusy = useStoreValue(report, (state) => state.isBusy);
  const unsaved = useStoreValue(report, (state) => state.unsaved);
  const isTruncated = useStoreValue(report, (state) => state.isTruncated);
  return (
    <article ref={ref} className="report-text">
      {text && <Markdown text={text} streaming={isBusy} />}
      {!text && (
        <p className="hint" role="status">
          {isBusy ? waiting : empty}
        </p>
      )}
      {isTruncated && (
        <p className="report-warning">
          <WarningIcon /> 内容被「最大输出」截断：到「设置 → AI 通道 →
          编辑」把该模型的「最大输出」调大后再试
        </p>
      )}
      {unsaved && !isBusy && (
        <p className="report-warning">
          <WarningIcon /> {UNSAVED[unsaved]}
        </p>
      )}
    </article>
  );
}

const UNSAVED = {
  late: '库文件现在写不进去，等它可用后会自动存进历史',
  never: '屏幕上的内容没有完整存进历史，需要的话请先导出',
};
