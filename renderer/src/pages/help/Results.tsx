/*
 * Lists the sections that a search found, each with the title of its chapter, and offers the way
 * back to the manual. Without hits it shows a hint and a second link that ends the search.
 */
import { EmptyState } from '../../ui/EmptyState';
import type { HelpChapter } from './doc/types';
import { countSections } from './search';
import { Section } from './Section';

interface ResultsProps {
  /**
   * Already filtered: each chapter holds just its matching sections, so counting them gives the
   * number of hits. Called without an argument, countSections counts the whole manual.
   */
  chapters: readonly HelpChapter[];
  query: string;
  /** The title of the chapter that is shown again after the search. */
  returnTo: string;
  onClear: () => void;
}

/**
 * The sections of all chapters become siblings in one list, so their keys rely on ids that are
 * unique across chapters.
 */
export function Results({ chapters, query, returnTo, onClear }: ResultsProps) {
  return (
    <>
      <header className="help-intro help-found">
        <h2>搜索结果</h2>
        <p>
          共 {countSections(chapters)} 节命中「{query}」。
          <button type="button" className="link" onClick={onClear}>
            返回「{returnTo}」
          </button>
        </p>
      </header>
      {chapters.length === 0 && (
        <EmptyState
          text={
            <>
              没有找到与「{query}」相关的内容。
              <br />
              试试更短的关键词（如「研习」「批注」「导出」），或
              <button type="button" className="link" onClick={onClear}>
                查看全部 {countSections()} 节
              </button>
              。
            </>
          }
        />
      )}
      {chapters.flatMap(({ title, sections }) =>
        sections.map((section) => (
          <Section key={section.id} section={section} chapterTitle={title} query={query} />
        )),
      )}
    </>
  );
}
