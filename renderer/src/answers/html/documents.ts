import type { NoteRow } from '@vondrel/bridge';
import { escapeHtml } from '@vondrel/bridge';
import { localTime } from '../../lib/localTime';
import { mdToHtml, multiLine } from './blocksToHtml';

export interface Turn {
  /** "user" marks a question, any other role an answer. */
  role: string;
  content: string;
  /** Whose charts it speaks of; left out if the whole conversation speaks of the same. */
  cases?: readonly CitedCase[];
}

interface CitedCase {
  text: string;
  /** The name of a person, which stays as it was typed, also in traditional characters. */
  name: string | undefined;
}

/** Removes the disclaimer that answers with books have as their last sentence, within one line. */
export function stripBookDisclaimer(text: string): string {
  const said = text.trimEnd();
  if (!said.endsWith('不构成任何人生决策建议。')) return text;
  const lastLine = Math.max(said.lastIndexOf('\n'), said.lastIndexOf('\r')) + 1;
  const at = said.indexOf('声明：以上分析基于', lastLine);
  return at < 0 ? text : said.slice(0, at).trimEnd();
}

/**
 * The body of an exported conversation. `charts` has the drawings of its answers in order, as
 * returned by `collectChartHtml`.
 */
export function chatToHtml(
  turns: readonly Turn[],
  stripDisclaimer = true,
  charts: readonly (string | null)[] = [],
): string {
  const drawings = charts.values();
  const sections = turns.flatMap(({ role, content, cases }) => {
    const text = stripDisclaimer ? stripBookDisclaimer(content) : content;
    if (!text.trim()) return [];
    const isUser = role === 'user';
    const body = mdToHtml(text, isUser ? undefined : () => drawings.next().value);
    return [
      `<section class="turn ${isUser ? 'turn-user' : 'turn-ai'}">` +
        `<div class="turn-role">${isUser ? '我' : 'AI'}</div>` +
        (cases ? `<div class="turn-cases">${casesHtml(cases)}</div>` : '') +
        `<div class="turn-body">${body}</div></section>`,
    ];
  });
  return ['<h2 class="sec-title">研习对话</h2>', ...sections].join('\n');
}

function casesHtml(cases: readonly CitedCase[]): string {
  if (cases.length === 0) return '未引用案例';
  const texts = cases.map(({ text, name }) =>
    name
      ? escapeHtml(text).replace(escapeHtml(name), '<span translate="no">$&</span>')
      : escapeHtml(text),
  );
  return `已引用案例：${texts.join('、')}`;
}

export function notesToHtml(notes: readonly NoteRow[]): string {
  const sections = notes.flatMap(({ note, createTime, updateTime }) => {
    if (!note?.trim()) return [];
    const updated =
      updateTime && updateTime !== createTime ? `（更新于 ${localTime(updateTime)}）` : '';
    const time = escapeHtml(localTime(createTime) + updated);
    return [
      `<section class="note"><div>${multiLine(note)}</div>` +
        `<div class="note-time">${time}</div></section>`,
    ];
  });
  return ['<h2 class="sec-title">批注</h2>', ...sections].join('\n');
}
