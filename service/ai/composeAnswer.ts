import type { ChartSummary } from './chartFacts';

export interface Question {
  text: string;
  charts: ChartSummary[];
  /** Books and skills that were sent with the question. */
  sources: string[];
  /** How many of the user's notes were sent. */
  notes: number;
  /** How often the user has asked before. */
  earlier: number;
}

const OPENING = '这是演示服务拼出的示例回答，内容只取自本次提问所带的资料，不是模型的判断。';

/** The form of a question that is sent with a skill of the user's own. */
const WITH_METHOD = /^【方法论：(.+?)】[^]*\n【问题】\n([^]*)$/;

/** How many characters of the question the answer repeats. */
const QUOTED = 80;

/**
 * Composes an answer with text, a table and a bar chart, like those of a model. It says nothing
 * beyond what was sent.
 */
export function composeAnswer(question: Question): string {
  const { charts, notes, earlier } = question;
  const [, method, text = question.text] = WITH_METHOD.exec(question.text) ?? [];
  const sources = [...question.sources, ...(method ? [`自建技能「${method}」`] : [])];
  // The question is set in bold, which its own Markdown marks would break.
  const plain = text.replace(/[*`]/g, '').replace(/\s+/g, ' ').trim();
  const asked = plain.length > QUOTED ? `${plain.slice(0, QUOTED)}…` : plain;
  const parts = [
    OPENING,
    asked ? `你问的是：**${asked}**` : '本次没有写明问题，按整盘来看。',
    ...charts.flatMap((chart) => chartPart(chart)),
  ];
  if (charts.length === 0)
    parts.push(
      '本次没有带上命盘。引用一张盘再问，回答里会列出那张盘的事实。',
      tableOf(
        ['项目', '内容'],
        [
          ['问题字数', String(text.trim().length)],
          ['此前提问', `${earlier} 次`],
        ],
      ),
      drawing('提问字数', { 本次: text.trim().length, 此前提问次数: earlier }),
    );
  if (sources.length > 0) parts.push(`一同送来的资料：${sources.join('、')}。`);
  if (notes > 0) parts.push(`你之前记录过 ${notes} 条批注，已作为背景收到。`);
  parts.push('> 可以接着追问，也可以点右上角导出这份记录，看看各种内容的样子。');
  return parts.join('\n\n');
}

function chartPart({ name, rows, figures }: ChartSummary): string[] {
  const [first, second] = rows;
  const lead = [first, second]
    .filter((row) => row !== undefined)
    .map(([label, value]) => `${label}为${value.replace(/。$/, '')}`)
    .join('，');
  return [
    `## ${name}`,
    lead ? `从送来的资料看，${lead}。` : '送来的资料里没有可以列出的事实。',
    ...(rows.length > 0 ? [tableOf(['项目', '内容'], rows)] : []),
    ...(figures && Object.keys(figures.counts).length > 0
      ? [drawing(`${name} · ${figures.title}`, figures.counts)]
      : []),
  ];
}

function tableOf(head: string[], rows: string[][]): string {
  const line = (cells: string[]) =>
    `| ${cells.map((cell) => cell.replaceAll('|', '／')).join(' | ')} |`;
  return [line(head), line(head.map(() => '---')), ...rows.map(line)].join('\n');
}

function drawing(title: string, counts: Record<string, number>): string {
  const spec = {
    type: 'bar',
    title,
    xAxis: Object.keys(counts),
    series: [{ name: '数量', values: Object.values(counts) }],
    legend: false,
  };
  return `\`\`\`chart\n${JSON.stringify(spec)}\n\`\`\``;
}
