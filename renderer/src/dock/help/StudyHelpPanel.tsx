/*
 * Shows the guide as chapters that can be folded, and scrolls to the place that suits the page
 * beside it. `StudyHelpPanel` turns `focus` into a chapter and a section; `Guide` unfolds the
 * chapter and finds both by their `data-guide` attributes. The chapter id is also the key of
 * `Guide`: another chapter mounts a new one with only that chapter open, while another section of
 * the same chapter just scrolls.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { HelpBlockView } from '../../ui/HelpBlocks';
import { ChevronDown, ChevronRight } from '../../ui/icons';
import { SidePanel } from '../../ui/SidePanel';
import { FOCUS, type HelpFocus, STUDY_GUIDE, STUDY_GUIDE_FOOTER } from './studyGuide';
import './help.css';

interface StudyHelpPanelProps {
  open: boolean;
  onClose: () => void;
  /** The page beside the panel. It decides where the guide opens; the default is its start. */
  focus?: HelpFocus;
}

/** Space above the section at which the guide opens, in pixels. */
const ABOVE = 6;

/** 帮助: the guide to AI 研习, opened at the section for the page beside it. */
export function StudyHelpPanel({ open, onClose, focus }: StudyHelpPanelProps) {
  const wanted = focus && FOCUS[focus];
  // Falls back to the first chapter if there is no `focus` or its chapter isn't in the guide. The
  // tuple type of `STUDY_GUIDE` ensures that there is a first one.
  const chapterId = (STUDY_GUIDE.find(({ id }) => id === wanted?.chapter) ?? STUDY_GUIDE[0]).id;
  return (
    open && (
      <Guide key={chapterId} chapterId={chapterId} sectionId={wanted?.section} onClose={onClose} />
    )
  );
}

interface GuideProps {
  chapterId: string;
  sectionId: string | undefined;
  onClose: () => void;
}

function Guide({ chapterId, sectionId, onClose }: GuideProps) {
  const guide = useRef<HTMLDivElement>(null);
  const [opened, setOpened] = useState<readonly string[]>([chapterId]);
  // A layout effect runs before the browser paints, so the guide doesn't appear at its start and
  // then jump.
  useLayoutEffect(() => {
    const within = (id: string | undefined) => guide.current?.querySelector(`[data-guide="${id}"]`);
    // A section is only in the document while its chapter is unfolded. If it isn't found, the
    // guide scrolls to the chapter itself.
    const target = within(sectionId) ?? within(chapterId);
    // The parent must be the element that scrolls, so `SidePanel` has to put its children directly
    // into it.
    const body = guide.current?.parentElement;
    if (!target || !body) return;
    // Both positions are relative to the window, so their difference is added to the current
    // scroll position. With the target at 500, the body at 100 and `scrollTop` at 50, `top` is 400
    // and the new position is 50 + 400 - 6 = 444.
    const top = target.getBoundingClientRect().top - body.getBoundingClientRect().top;
    body.scrollTop += top - ABOVE;
  }, [chapterId, sectionId]);

  const toggle = (id: string) =>
    setOpened(opened.includes(id) ? opened.filter((each) => each !== id) : [...opened, id]);
  return (
    <div className="study-help">
      <SidePanel
        title="AI 研习 · 使用帮助"
        heading={
          <h2 title="教你怎么把研习用起来">
            AI 研习 · 使用帮助 <small>教你怎么把研习用起来</small>
          </h2>
        }
        closeLabel="收起帮助"
        onClose={onClose}
      >
        <div ref={guide} className="study-guide">
          {STUDY_GUIDE.map(({ id, title, desc, sections }) => {
            const isOpen = opened.includes(id);
            return (
              <section key={id} data-guide={id}>
                <button type="button" aria-expanded={isOpen} onClick={() => toggle(id)}>
                  <b>
                    {isOpen ? <ChevronDown /> : <ChevronRight />} {title}
                  </b>
                  {desc && <small>{desc}</small>}
                </button>
                {isOpen &&
                  sections.map((section) => (
                    <article key={section.id} data-guide={section.id} className="selectable">
                      <h3>{section.title}</h3>
                      {section.blocks.map((block, i) => (
                        <HelpBlockView key={i} b={block} />
                      ))}
                    </article>
                  ))}
              </section>
            );
          })}
          <footer>{STUDY_GUIDE_FOOTER}</footer>
        </div>
      </SidePanel>
    </div>
  );
}
