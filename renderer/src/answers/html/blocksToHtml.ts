import { escapeHtml, isWebAddress } from '@vondrel/bridge';
import { cellClass } from '../markdown/cellClass';
import { inlineNodes } from '../markdown/inline';
import { numberRoom } from '../markdown/numberRoom';
import { type MdBlock, type MdList, parseMd } from '../markdown/parseMd';
import { parseChartSpec } from '../spec/parseChartSpec';

/** Returns the drawing of the next chart in a document, or nothing if it is missing. */
export type NextChart = () => string | null | undefined;

export function inlineToHtml(line: string): string {
  const pieces = inlineNodes(line).map(({ kind, text, target }) => {
    const inner = escapeHtml(text);
    if (kind === 'text') return inner;
    if (kind !== 'link') return `<${kind}>${inner}</${kind}>`;
    const href = isWebAddress(target) ? escapeHtml(target ?? '') : '#';
    return `<a href="${href}">${inner}</a>`;
  });
  return pieces.join('');
}

const linesToHtml = (lines: readonly string[]) => lines.map(inlineToHtml).join('<br>');

export const multiLine = (text: string): string => linesToHtml(text.split(/\r\n?|\n/));

/** Without `nextChart`, as in a question, a chart is shown as plain text. */
export const mdToHtml = (text: string, nextChart?: NextChart): string =>
  parseMd(text)
    .map((block) => blockToHtml(block, nextChart))
    .join('\n');

function blockToHtml(block: MdBlock, nextChart?: NextChart): string {
  switch (block.t) {
    case 'p':
      return `<p>${linesToHtml(block.lines)}</p>`;
    case 'h':
      return `<h${block.level}>${inlineToHtml(block.text)}</h${block.level}>`;
    case 'hr':
      return '<hr>';
    case 'code':
      return codeToHtml(block.text);
    case 'chart': {
      if (!nextChart) return codeToHtml(block.raw);
      const drawn = nextChart();
      return drawn?.trim() ? drawn : missingChart(block.raw, block.closed);
    }
    case 'quote':
      return `<blockquote>${linesToHtml(block.lines)}</blockquote>`;
    case 'ul':
    case 'ol':
      return listToHtml({ ...block, kind: block.t }, block.sub && listToHtml(block.sub));
    case 'table':
      return tableToHtml(block.head, block.rows);
  }
}

const codeToHtml = (text: string) => `<pre><code>${escapeHtml(text)}</code></pre>`;

function missingChart(raw: string, closed: boolean): string {
  const reading = closed && parseChartSpec(raw);
  const reason = reading && !reading.ok ? escapeHtml(reading.reason) : '导出时该图尚未渲染完成';
  return `<blockquote>（此处图表未能导出：${reason}）</blockquote>`;
}

/** `inner` is put into the last item. */
function listToHtml(list: MdList, inner = ''): string {
  const { kind, items, start, years } = list;
  const room = numberRoom(list);
  const attributes =
    (start ? ` start="${start}"` : '') + (room ? ` style="padding-left:${room}"` : '');
  const lines = items.map(
    (item, i) => `<li${years ? ` value="${years[i]}"` : ''}>${inlineToHtml(item)}`,
  );
  return `<${kind}${attributes}>${lines.join('</li>')}${inner}</li></${kind}>`;
}

function tableToHtml(head: readonly string[], rows: readonly string[][]): string {
  const cell = (text: string) => {
    const name = cellClass(text);
    return `<td${name ? ` class="${name}"` : ''}>${inlineToHtml(text)}</td>`;
  };
  const names = head.map((name) => `<th>${inlineToHtml(name)}</th>`).join('');
  const body = rows.map((cells) => `<tr>${cells.map(cell).join('')}</tr>`).join('');
  return `<div class="table"><table><thead><tr>${names}</tr></thead><tbody>${body}</tbody></table></div>`;
}
