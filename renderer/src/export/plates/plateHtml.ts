import { escapeHtml } from '@vondrel/bridge';
import { readableQimenFacts } from '../../charts/qimen/readableFacts';

const SECTION = 'break-inside:avoid;margin:0 0 18px';
const TITLE = 'margin:0 0 8px;font-size:15px;font-weight:700';
/** The columns of a facts text are aligned with spaces, which needs a monospaced font. */
const FACTS =
  'margin:0;padding:10px 12px;border:1px solid #e5e7eb;border-radius:6px;' +
  'font:12.5px/1.7 Consolas,Menlo,"Noto Sans Mono CJK SC",monospace;' +
  'white-space:pre-wrap;overflow-wrap:anywhere';

/**
 * A board as text, for a document without a picture of it. The styles are inline, so it needs no
 * style sheet.
 */
function plateHtml(facts: string | undefined, title: string): string {
  const text = facts?.trim();
  if (!text) return '';
  return (
    `<section style="${SECTION}"><h2 style="${TITLE}">${escapeHtml(title)}</h2>` +
    `<pre style='${FACTS}'>${escapeHtml(text)}</pre></section>`
  );
}

export const liuyaoPlateHtml = (facts: string | undefined): string => plateHtml(facts, '六爻卦盘');
export const qimenPlateHtml = (facts: string | undefined): string =>
  plateHtml(readableQimenFacts(facts), '奇门遁甲盘');
