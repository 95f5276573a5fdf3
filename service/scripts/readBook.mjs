/** Turns the text of a book into its pack; `pictures` holds the drawings by file name. */
export function readBook(text, pictures) {
  let title = '';
  const chapters = [];
  // Opens a section in the last chapter, so a `## ` line has to come first. The second section of
  // chapter 3 gets the id `3-2`; without a heading it has no `title`.
  const sectionNow = (heading) => {
    const { no, sections } = chapters.at(-1);
    const id = `${no}-${sections.length + 1}`;
    sections.push({ id, ...(heading && { title: heading }), paras: [] });
    return sections.at(-1);
  };
  for (const line of text.split('\n').map((each) => each.trim())) {
    if (!line) continue;
    // Without a mark, `heading` is the whole line; four or more # signs also make a paragraph.
    const [mark] = /^#{1,3} /.exec(line) ?? [''];
    const heading = line.slice(mark.length);
    if (mark === '# ') title = heading;
    else if (mark === '## ')
      chapters.push({ no: chapters.length + 1, title: heading, sections: [] });
    else if (mark === '### ') sectionNow(heading);
    else (chapters.at(-1).sections.at(-1) ?? sectionNow()).paras.push(readPara(line, pictures));
  }
  return { name: title, book: { title, chapters } };
}

const MARKS = { '> ': 'quote', '注：': 'note', '待补：': 'placeholder' };

function readPara(line, pictures) {
  // Matches `![alt](file) caption`, where the caption may be empty.
  const [, alt, file, caption] = /^!\[(.*)\]\((.*)\)\s*(.*)$/.exec(line) ?? [];
  if (file) {
    // The size comes from the drawing itself, which must have a viewBox that starts at 0 0 and has
    // whole numbers.
    const [, w, h] = /viewBox="0 0 (\d+) (\d+)"/.exec(pictures[file]) ?? [];
    if (!w) throw new Error(`${file} is missing or has no viewBox`);
    return { kind: 'image', src: `img/${file}`, alt, caption, w: Number(w), h: Number(h) };
  }
  const mark = Object.keys(MARKS).find((each) => line.startsWith(each));
  return mark ? { kind: MARKS[mark], text: line.slice(mark.length) } : { kind: 'text', text: line };
}
