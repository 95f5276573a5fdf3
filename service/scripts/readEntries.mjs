/**
 * Splits a pack's text at its `## ` headings and sorts the lines of each part into labelled lists,
 * a quotation and prose, which becomes the required `vernacularText`.
 */
const LISTS = {
  标签: 'tags',
  星: 'starNames',
  宫: 'palaceNames',
  格: 'patternNames',
  化: 'sihua',
};

/** Turns the text of an entry pack into the pack. */
export function readEntries(text) {
  const [head, ...parts] = text.split(/^## /m);
  const name = head.replace('# ', '').trim();
  return { name, entries: parts.map((part, i) => readEntry(part, String(i + 1))) };
}

function readEntry(part, id) {
  const [section, ...lines] = part.split('\n').map((line) => line.trim());
  const entry = { id, section };
  const prose = [];
  for (const line of lines.filter(Boolean)) {
    const [, label, names] = /^(\S{1,2})：(.*)$/.exec(line) ?? [];
    const [, quote, source] = /^> (.*?)(?:——(.*))?$/.exec(line) ?? [];
    // `星：A B` sets `starNames` to ['A', 'B']. A line whose label isn't in `LISTS` stays whole and
    // counts as prose.
    if (LISTS[label]) entry[LISTS[label]] = names.split(' ');
    else if (quote) Object.assign(entry, { originalText: quote, source });
    else prose.push(line);
  }
  if (prose.length === 0) throw new Error(`${section} has no text`);
  return { ...entry, vernacularText: prose.join('\n') };
}
