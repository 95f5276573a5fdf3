/*
 * Joins the contents list, the text column and the search of the manual. The query decides whether
 * the column shows results or the open chapter. Scrolling reports back which section is being
 * read, and the list marks it. A jump to a section scrolls at once if the section is already
 * drawn; otherwise its id waits in a ref until the layout effect finds the new chapter in the DOM.
 */
import { useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useApp } from '../../app';
import { copyExactly } from '../../lib/copyText';
import { readSetting } from '../../settings/table';
import { Page } from '../../ui/Page';
import { SearchField } from '../../ui/SearchField';
import { useFlash } from '../../ui/useFlash';
import { ChapterView } from './ChapterView';
import { Contents } from './Contents';
import { diagnosticsReport } from './diagnostics';
import { HELP_DOC } from './doc';
import type { HelpChapter, HelpSection } from './doc/types';
import { Results } from './Results';
import { countSections, searchHelp } from './search';
import { scrollToSection, sectionAtTop } from './sectionAtTop';
import './help.css';

/** The scroll position from which the button back to the top is shown. */
const FAR_DOWN = 400;

export function Help() {
  const [query, setQuery] = useState('');
  const [chapter, setChapter] = useState<HelpChapter>(HELP_DOC[0]);
  const [active, setActive] = useState(HELP_DOC[0].sections[0].id);
  const [isFarDown, setFarDown] = useState(false);
  const column = useRef<HTMLDivElement>(null);
  /** The section to scroll to once its chapter is rendered. */
  const target = useRef<string>(undefined);
  /**
   * The section that the user jumped to, and the resulting scroll position. A section near the end
   * can't reach the top, so the position alone doesn't identify it.
   */
  const chosen = useRef<{ id: string; at: number }>(undefined);

  // The memo matters for more than speed: searchHelp builds a new array on each call, and a new
  // identity of the shown value makes the layout effect scroll to the top. Without it, each render
  // during a search would lose the position.
  const found = useMemo(() => searchHelp(query), [query]);
  // Without hits, found is an empty array, which still counts as a search. Only null, for a blank
  // query, brings the chapter back.
  const shown = found ?? chapter;
  // Runs on every scroll event and after each jump, and derives the button and the active section
  // from the current position.
  const follow = () => {
    if (!column.current) return;
    const { scrollTop } = column.current;
    setFarDown(scrollTop > FAR_DOWN);
    // The jump target holds only while the column rests exactly where the jump left it. Any other
    // position means that the user has scrolled on, so the position decides again.
    if (chosen.current?.at !== scrollTop) chosen.current = undefined;
    const read = chosen.current?.id ?? sectionAtTop(column.current);
    // Results can be empty; the last active section then stays marked.
    setActive((before) => read ?? before);
  };
  const goTo = (id: string) => {
    if (!column.current) return;
    scrollToSection(column.current, id);
    // Reads the position back instead of computing it, because the browser limits it. If a jump
    // asks for 1978 but the column ends at 1800, the value kept is 1800, which is what follow
    // compares. It must be stored before follow runs.
    chosen.current = { id, at: column.current.scrollTop };
    follow();
  };
  // A layout effect runs when the new content is in the DOM but not yet painted, so the user
  // doesn't see the old scroll position first.
  useLayoutEffect(() => {
    if (!column.current) return;
    column.current.scrollTop = 0;
    chosen.current = undefined;
    // goTo calls follow itself, so both branches end with an up-to-date active section.
    if (target.current) goTo(target.current);
    else follow();
    target.current = undefined;
  }, [shown]);

  const gotoSection = ({ id }: HelpSection, of: HelpChapter) => {
    // In these cases the section is already drawn and the shown value won't change, so the effect
    // wouldn't run and the jump has to happen here.
    if (found || of === chapter) {
      goTo(id);
      return;
    }
    // Set before the state change, since the effect that follows the render reads it.
    target.current = id;
    setChapter(of);
  };
  const gotoChapter = (next: HelpChapter) => {
    // Search results hold copies with fewer sections.
    setChapter(HELP_DOC.find(({ id }) => id === next.id) ?? chapter);
    // The results stay on screen during a search. The chapter set above is thus only the one to
    // return to, and the column moves to the first matching section of the chapter that was
    // clicked.
    if (found) goTo(next.sections[0].id);
  };
  const clear = () => setQuery('');

  const total = countSections();
  const note = found
    ? `搜到 ${countSections(found)} / ${total} 节`
    : `第 ${HELP_DOC.indexOf(chapter) + 1} / ${HELP_DOC.length} 章 · 共 ${total} 节`;
  return (
    <Page
      title="使用帮助"
      note={note}
      tools={
        <>
          <SearchField
            type="text"
            placeholder="搜索功能、按钮名或关键词…"
            value={query}
            onChange={(event) => setQuery(event.target.value)}
          />
          {query && (
            <button type="button" className="btn btn-bare" title="清空搜索" onClick={clear}>
              清空
            </button>
          )}
          <DiagnosticsButton />
        </>
      }
      layout="fixed"
    >
      <div className="help">
        <Contents
          chapters={found ?? HELP_DOC}
          current={chapter.id}
          active={active}
          isSearching={found !== null}
          onChapter={gotoChapter}
          onSection={gotoSection}
        />
        <div className="card help-text">
          <div ref={column} className="help-column" onScroll={follow}>
            <article>
              {found ? (
                <Results chapters={found} query={query} returnTo={chapter.title} onClear={clear} />
              ) : (
                <ChapterView chapter={chapter} onChapter={gotoChapter} />
              )}
              <footer className="hint">Vondrel · 版本信息与官方网站见左侧菜单「关于」</footer>
            </article>
          </div>
          {isFarDown && (
            <button
              type="button"
              className="pop help-up"
              title="回到顶部"
              onClick={() => column.current?.scrollTo(0, 0)}
            >
              ↑
            </button>
          )}
        </div>
      </div>
    </Page>
  );
}

function DiagnosticsButton() {
  const channel = useApp((app) => readSetting(app.settings, 'ai.channel'));
  const [copied, flashCopied] = useFlash(2000);
  const exportDiag = async () => {
    try {
      // The report is complete before anything is copied, and a failure of either step ends in the
      // catch below.
      await copyExactly(await diagnosticsReport(channel));
      flashCopied('已复制到剪贴板');
    } catch {
      // Copying failed, so the label doesn't change.
    }
  };
  return (
    <button
      type="button"
      className="btn btn-bare"
      title="复制诊断信息（版本 / 设置 / 日志 / AI 通道 / 本地资料），反馈问题时发给开发者"
      onClick={() => void exportDiag()}
    >
      {copied || '导出诊断信息'}
    </button>
  );
}
