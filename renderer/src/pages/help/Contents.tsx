/*
 * Draws the table of contents and reports clicks on chapters and sections to the parent, which
 * decides what is shown and where the text scrolls. The folding is the only state kept here. The
 * marked entry follows the id that the parent passes in as the user reads, and the list scrolls
 * along with it.
 */
import { useEffect, useRef, useState } from 'react';
import { ChevronRight } from '../../ui/icons';
import type { HelpChapter, HelpSection } from './doc/types';

interface ContentsProps {
  chapters: readonly HelpChapter[];
  /** The id of the open chapter; during a search, of the one that was open before. */
  current: string;
  /** The id of the section at the top of the text. */
  active: string;
  isSearching: boolean;
  onChapter: (chapter: HelpChapter) => void;
  onSection: (section: HelpSection, chapter: HelpChapter) => void;
}

/**
 * The chapters with their sections. A search unfolds all; afterwards the user's folding applies
 * again.
 */
export function Contents(props: ContentsProps) {
  const { chapters, current, active, isSearching, onChapter, onSection } = props;
  // Holds the ids of the closed chapters, so an empty set means that all are open. Each change
  // builds a new set, because React ignores a state update with the same object.
  const [folded, setFolded] = useState<ReadonlySet<string>>(new Set());
  // Points at the entry of the active section. It is null while that entry isn't drawn, for
  // example in a folded chapter, and then nothing scrolls.
  const marked = useRef<HTMLButtonElement>(null);
  // Keeps the entry of the current section in view.
  useEffect(() => {
    // With 'nearest' the list moves only if the entry is out of view, and then no further than
    // needed.
    marked.current?.scrollIntoView({ block: 'nearest' });
  }, [active, chapters]);

  const ids = chapters.map(({ id }) => id);
  // Decides what the button in the header does. One open chapter is enough to make it fold all; it
  // unfolds only when every listed chapter is folded.
  const allFolded = !isSearching && ids.every((id) => folded.has(id));
  const expandChapter = (id: string) =>
    setFolded(new Set([...folded].filter((other) => other !== id)));
  // The arrow only folds or unfolds. It doesn't change the chapter that is shown.
  const toggleChapter = (id: string) =>
    folded.has(id) ? expandChapter(id) : setFolded(new Set([...folded, id]));
  const toggleAll = () => setFolded(allFolded ? new Set() : new Set([...folded, ...ids]));

  return (
    <nav className="card help-contents" aria-label="目录">
      <header>
        <h2>目录</h2>
        <button
          type="button"
          className="link"
          title={allFolded ? '展开全部章节' : '收起全部章节'}
          onClick={toggleAll}
        >
          {allFolded ? '全部展开' : '全部收起'}
        </button>
      </header>
      {chapters.length === 0 && <p className="hint">没有匹配的条目</p>}
      {chapters.map((chapter) => {
        const { id, title, sections } = chapter;
        // The search overrides the folding without touching the set, which is why the earlier
        // state is back once the search ends.
        const isOpen = isSearching || !folded.has(id);
        // Results mix several chapters, so none of them is marked as current during a search.
        const isCurrent = !isSearching && id === current;
        return (
          <div key={id}>
            <div className="help-chapter" aria-current={isCurrent ? 'true' : undefined}>
              <button
                type="button"
                className="help-arrow"
                aria-expanded={isOpen}
                aria-label={`「${title}」的各节`}
                disabled={isSearching}
                title={isSearching ? '搜索时全部展开' : isOpen ? '收起本章' : '展开本章'}
                onClick={() => toggleChapter(id)}
              >
                <ChevronRight />
              </button>
              <button
                type="button"
                title={isSearching ? `跳到「${title}」` : `显示「${title}」`}
                onClick={() => {
                  // Opening a chapter also unfolds it, so that its sections are listed beside the
                  // text.
                  expandChapter(id);
                  onChapter(chapter);
                }}
              >
                {title}
              </button>
              <small>{sections.length}</small>
            </div>
            {isOpen &&
              sections.map((section) => (
                <button
                  key={section.id}
                  ref={section.id === active ? marked : undefined}
                  type="button"
                  className="help-entry"
                  aria-current={section.id === active ? 'true' : undefined}
                  title={isSearching || isCurrent ? section.title : `${title} › ${section.title}`}
                  onClick={() => onSection(section, chapter)}
                >
                  {section.title}
                </button>
              ))}
          </div>
        );
      })}
    </nav>
  );
}
