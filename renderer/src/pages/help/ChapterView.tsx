/*
 * Shows one chapter of the manual in full, with buttons that lead to its neighbours. It keeps no
 * state: the parent passes the chapter in, and a click hands the neighbour back through the
 * callback.
 */
import { HELP_DOC } from './doc';
import type { HelpChapter } from './doc/types';
import { Section } from './Section';

interface ChapterViewProps {
  chapter: HelpChapter;
  onChapter: (chapter: HelpChapter) => void;
}

export function ChapterView({ chapter, onChapter }: ChapterViewProps) {
  const { title, desc, sections } = chapter;
  // Compares by identity, so the chapter has to be an object out of HELP_DOC. A copy would give -1
  // and with it a wrong position and wrong neighbours.
  const place = HELP_DOC.indexOf(chapter);
  // For the first chapter this reads index -1, which is undefined and disables the button; the
  // last chapter does the same with next.
  const previous = HELP_DOC[place - 1];
  const next = HELP_DOC[place + 1];
  return (
    <>
      <header className="help-intro">
        <h2>{title}</h2>
        <p>{desc ?? `本章共 ${sections.length} 节。`}</p>
      </header>
      {sections.map((section) => (
        <Section key={section.id} section={section} query="" />
      ))}
      <nav className="help-pager" aria-label="翻章">
        <button
          type="button"
          className="btn"
          disabled={!previous}
          title={previous?.title ?? '已经是第一章'}
          onClick={() => previous && onChapter(previous)}
        >
          ← {previous?.title ?? '已是第一章'}
        </button>
        <span className="hint">
          {place + 1} / {HELP_DOC.length}
        </span>
        <button
          type="button"
          className="btn"
          disabled={!next}
          title={next?.title ?? '已经是最后一章'}
          onClick={() => next && onChapter(next)}
        >
          {next?.title ?? '已是最后一章'} →
        </button>
      </nav>
    </>
  );
}
