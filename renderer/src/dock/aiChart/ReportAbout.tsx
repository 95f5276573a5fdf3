import { aboutText, type Reading } from '../../study/report/reading';
import type { Report } from '../../study/report/report';
import { useStoreValue } from '../../study/view/useStoreValue';

interface ReportAboutProps {
  report: Report<Reading>;
  /** Shown before the names. */
  label: string;
}

/** Names the persons of the report, because the board may show another person or hour by now. */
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
