/** The look of exported documents, on screen, on paper and as a picture. */
export const STYLE = `
* { box-sizing: border-box; }
html { background: #fff; print-color-adjust: exact; -webkit-print-color-adjust: exact; }
body {
  max-width: 1100px; margin: 0 auto; padding: 40px min(32px, 4vw) 32px;
  color: #23262f; background: #fff;
  font: 14px/1.75 "PingFang SC", "Hiragino Sans GB", "Noto Sans SC", "Noto Sans CJK SC",
    "Source Han Sans SC", "Microsoft YaHei", sans-serif;
  overflow-wrap: break-word;
}
a { color: #2f62c9; }

.doc-head { margin-bottom: 24px; padding-bottom: 14px; border-bottom: 1px solid #d9dce3; }
.doc-title { margin: 0; font-size: 20px; font-weight: 700; line-height: 1.5; }
.doc-sub { margin: 4px 0 0; color: #6b7080; font-size: 13px; }
.doc-meta { display: flex; flex-wrap: wrap; gap: 4px 20px; margin-top: 8px; color: #9a9fad; font-size: 12px; }

.chart { margin: 0 0 24px; text-align: center; break-inside: avoid; }
.chart img { max-width: 100%; border: 1px solid #e3e5ea; vertical-align: top; }
.chart figcaption { margin-top: 6px; color: #7d8291; font-size: 12px; white-space: pre-line; }

h1, h2, h3, h4, h5, h6 { margin: 18px 0 8px; font-weight: 700; line-height: 1.5; break-after: avoid; }
.body h1 { font-size: 19px; }
.body h2 { font-size: 17px; }
.body h3 { font-size: 15px; }
.body h4, .body h5, .body h6 { font-size: 14px; }
p { margin: 8px 0; orphans: 2; widows: 2; }
ul, ol { margin: 8px 0; padding-left: 24px; }
li { margin: 3px 0; }
li > ul, li > ol { margin: 3px 0; }
hr { margin: 16px 0; border: 0; border-top: 1px solid #e3e5ea; }
blockquote { margin: 10px 0; padding: 2px 0 2px 12px; border-left: 3px solid #cfd3dc; color: #5a5f6e; }
code { padding: 1px 4px; border-radius: 3px; background: #f2f3f6; font: 12.5px/1.6 ui-monospace, Consolas, Menlo, "Noto Sans Mono CJK SC", monospace; }
pre { margin: 10px 0; padding: 10px 12px; border-radius: 6px; background: #f6f7f9; white-space: pre-wrap; break-inside: avoid; }
pre code { padding: 0; background: none; }
table { --side: min(10px, 2vw); --first: 4.1em; --sentence: 7em; width: 100%; margin: 10px 0; border-collapse: collapse; break-inside: avoid; }
tr { break-inside: avoid; }
/* However long the sentences of the next column are, there is room for two characters or "12-21", and
   in the first column for the names of four characters with which most rows begin. */
th, td {
  min-width: calc(2.9em + 2 * var(--side)); padding: 6px var(--side);
  border: 1px solid #dcdfe6; text-align: left; vertical-align: top; text-wrap: balance;
}
:is(th, td):first-child { min-width: calc(var(--first) + 2 * var(--side)); }
td.long { min-width: calc(var(--sentence) + 2 * var(--side)); text-wrap: wrap; }
/* Breaks only between names. */
td.names { word-break: keep-all; overflow-wrap: normal; text-wrap: wrap; }
td.span { white-space: var(--span, nowrap); }
th { background: #f3f5f8; font-weight: 600; }
.table { margin: 10px 0; }
.table > table { margin: 0; }
svg, img { max-width: 100%; }

.body .sec-title {
  margin: 24px 0 12px; padding-left: 10px; border-left: 4px solid #3b73d8;
  font-size: 15px; font-weight: 700; line-height: 1.4; break-after: avoid;
}
.turn { margin: 0 0 18px; break-inside: avoid; }
/* A question is not parted from its answer. */
.turn-user { break-after: avoid; }
.turn-role { margin-bottom: 2px; font-size: 12px; font-weight: 700; break-after: avoid; }
.turn-user .turn-role { color: #2f62c9; }
.turn-ai .turn-role { color: #2c8a57; }
.turn-cases { margin-bottom: 4px; color: #6b7180; font-size: 12px; break-after: avoid; }
.turn-body > :first-child { margin-top: 0; }
.turn-body > :last-child { margin-bottom: 0; }
.note { margin: 0 0 12px; padding: 10px 14px; border: 1px solid #e3e5ea; border-radius: 6px; background: #f8f9fb; break-inside: avoid; }
/* Blanks in a row align columns, as on the page. */
.note > :first-child { white-space: pre-wrap; }
.note-time { margin-top: 4px; color: #9a9fad; font-size: 11px; break-before: avoid; }

/* Values and sentences below the drawing of a chart. */
.chart-details { font-size: 12px; }
.chart-details table { margin: 8px 0 0; table-layout: fixed; font-size: 11px; line-height: 1.4; }
/* On a phone, a year still has room in each of twelve columns. */
.chart-details :is(th, td) { min-width: 0; padding: 3px 1px; text-align: center; }
.chart-details tbody th { background: none; font-weight: 400; }
.chart-details p { margin: 6px 0 0; }

.doc-foot { margin-top: 32px; padding-top: 12px; border-top: 1px solid #e3e5ea; color: #9a9fad; font-size: 11px; }
.doc-brand { display: flex; align-items: center; gap: 16px; margin-top: 16px; padding-top: 16px; border-top: 1px solid #e3e5ea; break-inside: avoid; }
.doc-qr { flex: none; max-width: none; }
.doc-brand-text { color: #6b7080; font-size: 12px; }
.doc-brand-title { color: #23262f; font-size: 14px; font-weight: 700; }

/* Wide tables scroll by themselves. */
@media screen {
  .table { overflow-x: auto; }
}
@page { margin: 12mm; }
@media print {
  body { max-width: none; padding: 0; }
  /* The code has white around it already. It should not have a sheet of its own. */
  .doc-foot { margin-top: 16px; padding-top: 8px; break-before: avoid; }
  .doc-brand { margin-top: 8px; padding-top: 0; break-before: avoid; }
  /* Still 2 cm wide, and so mostly on the page of a short note. */
  .doc-qr { zoom: 0.6; }
  /* A board that is higher than a page would be cut. */
  .chart img { max-height: 240mm; }
  /* Frames are closed where a page ends. */
  .note, pre { box-decoration-break: clone; }
}
`;
