import { aboutText, type Reading } from '../../study/report/reading';
import type { Report } from '../../study/report/report';
import { useStoreValue } from '../../study/view/useStoreValue';

interface ReportAboutProps {
  report: Report<Reading>;
  /** What stands beside it. */
  label: string;
}

/** Whose report it is: the panel may show somebody else by now, or the same person at another hour. */
export function ReportAbout({ report, label }: ReportAboutProps) {
  const text = useStoreValue(report, ({ about }) => (about ? aboutText(about) : ''));
  return (
    text && (
      <p className="ai-chart-about" title={text}>
        <span className="hint">{label}</span> {text}
      </p>
    )
  );
}
