import type { NoteRow } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { inlineToHtml, mdToHtml } from './blocksToHtml';
import { chatToHtml, notesToHtml, stripBookDisclaimer } from './documents';

const CHART = '```chart\n{"type":"pie","items":[{"value":1}]}\n```';
const answer = (content: string) => ({ role: 'assistant', content });
const missing = (reason: string) => `<blockquote>（此处图表未能导出：${reason}）</blockquote>`;

test.each([
  ['a<b & "c" **d\'e**', 'a&lt;b &amp; &quot;c&quot; <strong>d&#39;e</strong>'],
  ['<img src=x onerror=alert(1)>', '&lt;img src=x onerror=alert(1)&gt;'],
  ['[甲](HTTPS://a.b/?x="1"&y)', '<a href="HTTPS://a.b/?x=&quot;1&quot;&amp;y">甲</a>'],
  ['[甲](javascript:x)', '<a href="#">甲</a>'],
])('the line %s becomes HTML', (line, html) => {
  expect(inlineToHtml(line)).toBe(html);
});

test.each([
  ['3. 甲：\n- 乙', '<ol start="3"><li>甲：<ul><li>乙</li></ul></li></ol>'],
  ['1. 甲\n2. 乙', '<ol><li>甲</li><li>乙</li></ol>'],
  ['2026. 丙午年', '<ol start="2026" style="padding-left:3.30em"><li>丙午年</li></ol>'],
  [
    '甲|乙\n---',
    '<div class="table"><table><thead><tr><th>甲</th><th>乙</th></tr></thead><tbody></tbody></table></div>',
  ],
  [
    `甲|乙\n---\n丙|${'长'.repeat(15)}`,
    '<div class="table"><table><thead><tr><th>甲</th><th>乙</th></tr></thead>' +
      `<tbody><tr><td>丙</td><td class="long">${'长'.repeat(15)}</td></tr></tbody></table></div>`,
  ],
  [
    '甲|乙\n---\n**天府**、左辅|宜静、宜守，忌动',
    '<div class="table"><table><thead><tr><th>甲</th><th>乙</th></tr></thead>' +
      '<tbody><tr><td class="names"><strong>天府</strong>、左辅</td><td>宜静、宜守，忌动</td></tr></tbody></table></div>',
  ],
  ['```js\n<b>\n```\n甲\n乙', '<pre><code>&lt;b&gt;</code></pre>\n<p>甲<br>乙</p>'],
])('the blocks of %j become HTML', (text, html) => {
  expect(mdToHtml(text)).toBe(html);
});

test('charts in all answers get their drawings; a chart in a question has none', () => {
  const broken = '```chart\n{\n```';
  const html = chatToHtml(
    [
      { role: 'user', content: CHART },
      answer(`${CHART}\n${broken}\n${CHART}`),
      answer(' '),
      answer(`${CHART}\n${CHART}`),
    ],
    true,
    ['<svg>1</svg>', null, ' ', '<svg>4</svg>'],
  );
  const bodies = [...html.matchAll(/<div class="turn-body">(.*?)<\/div>/gs)].map(
    ([, body]) => body,
  );
  expect(bodies).toEqual([
    expect.stringMatching(/^<pre><code>\{&quot;type&quot;/),
    ['<svg>1</svg>', missing('JSON 解析失败'), missing('导出时该图尚未渲染完成')].join('\n'),
    ['<svg>4</svg>', missing('导出时该图尚未渲染完成')].join('\n'),
  ]);
  expect(chatToHtml([answer('')])).toBe('<h2 class="sec-title">研习对话</h2>');
});

test('each message names its clients if the conversation speaks of several', () => {
  const html = chatToHtml([
    {
      role: 'user',
      content: '问',
      cases: [
        { text: '于谦（当时的盘不同）', name: '于谦' },
        { text: '<甲>', name: '<甲>' },
      ],
    },
    { ...answer('答'), cases: [] },
    answer('再答'),
  ]);
  const lines = [...html.matchAll(/<div class="turn-cases">(.*?)<\/div>/g)].map(([, line]) => line);
  expect(lines).toEqual([
    '已引用案例：<span translate="no">于谦</span>（当时的盘不同）、<span translate="no">&lt;甲&gt;</span>',
    '未引用案例',
  ]);
});

const DISCLAIMER = '声明：以上分析基于《甲》，不构成任何人生决策建议。';

test.each([
  [`甲\n\n${DISCLAIMER}\n `, '甲'],
  [`甲。声明：以上分析基于乙；${DISCLAIMER}`, '甲。'],
  [`${DISCLAIMER}\n乙`, `${DISCLAIMER}\n乙`],
  ['声明：以上分析基于\n不构成任何人生决策建议。', '声明：以上分析基于\n不构成任何人生决策建议。'],
])('%j without the disclaimer', (text, rest) => {
  expect(stripBookDisclaimer(text)).toBe(rest);
});

test('notes keep their lines and show local times', () => {
  const note = (text: string | null, createTime: string, updateTime: string) =>
    ({ note: text, createTime, updateTime }) as NoteRow;
  const html = notesToHtml([
    note('- 甲\n**乙**', '2024-01-01 00:00:00', '2024-01-02 00:00:00'),
    note(' ', '2024-01-01 00:00:00', '2024-01-01 00:00:00'),
    note('丙', '2024-07-01 00:00:00', '2024-07-01 00:00:00'),
  ]);
  const day = (month: number, date: number) => {
    const hour = new Date(Date.UTC(2024, month, date));
    return hour.toLocaleString('sv-SE');
  };
  expect(html.split('\n')).toEqual([
    '<h2 class="sec-title">批注</h2>',
    '<section class="note"><div>- 甲<br><strong>乙</strong></div>' +
      `<div class="note-time">${day(0, 1)}（更新于 ${day(0, 2)}）</div></section>`,
    `<section class="note"><div>丙</div><div class="note-time">${day(6, 1)}</div></section>`,
  ]);
});
