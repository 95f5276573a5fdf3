/** How a line of a hexagram was noted down: 单 a dot, 拆 two, 重 a ring, 交 a cross. */
type Mark = '单' | '拆' | '重' | '交';

const dot = (x: number) => `M${x - 13}-14c14 5 24 15 27 28-13 1-25-11-27-28z`;
const ink = (strokes: string) =>
  `<path fill="none" stroke="#2f2a28" stroke-width="7" stroke-linecap="round" d="${strokes}"/>`;

const MARKS: Readonly<Record<Mark, string>> = {
  单: `<path fill="#2f2a28" d="${dot(0)}"/>`,
  拆: `<path fill="#2f2a28" d="${dot(-24)}${dot(24)}"/>`,
  重: ink('M5-23c-17-3-30 9-28 24 2 14 16 23 30 20 14-3 20-17 15-29C18-18 9-23-2-22'),
  交: ink('M-20-19C-8-6 8 8 21 19M20-21C9-6-7 9-21 21'),
};

/** A page of an old notebook: what was asked, and the six lines, the lowest one first. */
const page = (question: string, marks: readonly Mark[]) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 480 640" width="480" height="640">
    <path fill="#efe3c8" d="M0 0h480v640H0z"/>
    <path fill="#e0cfa9" d="M0 0h26v640H0zM410 640c10-40 40-62 70-70v70z"/>
    <path stroke="#b8795a" stroke-width="1.500" fill="none" opacity=".6" d="M60 40h370v560H60zM183 40v560M307 40v560"/>
    <g font-family="KaiTi, STKaiti, 'Kaiti SC', serif" font-size="46" fill="#2f2a28" text-anchor="middle">
      ${[...question].map((char, i) => `<text x="368" y="${118 + i * 62}">${char}</text>`).join('')}
    </g>
    ${marks.map((mark, i) => `<g transform="translate(245 ${548 - i * 88})">${MARKS[mark]}</g>`).join('')}
  </svg>`;

export const NOTEBOOK_PAGES = [
  page('问收成', ['重', '单', '单', '拆', '拆', '拆']),
  page('问行人', ['拆', '拆', '交', '单', '拆', '拆']),
  page('问修屋', ['单', '拆', '拆', '拆', '单', '重']),
];
