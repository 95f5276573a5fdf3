/*
 * Draws one section for both the chapter view and the search results. Its data-section attribute
 * is what scrollToSection and sectionAtTop look for, so jumps and the marked entry depend on it.
 */
import { HelpBlockView } from '../../ui/HelpBlocks';
import { DataPath } from './DataPath';
import type { HelpSection, ManualBlock } from './doc/types';
import { highlight } from './highlight';

interface SectionProps {
  section: HelpSection;
  /** Set in search results, which mix sections of several chapters. */
  chapterTitle?: string | undefined;
  /**
   * Empty in the chapter view, where highlight then marks nothing.
   */
  query: string;
}

export function Section({ section, chapterTitle, query }: SectionProps) {
  return (
    <section className="help-section selectable" data-section={section.id}>
      {chapterTitle && <small>{chapterTitle}</small>}
      <h3>{section.title}</h3>
      {section.blocks.map((block, i) => (
        <Block key={i} block={block} query={query} />
      ))}
    </section>
  );
}

function Block({ block, query }: { block: ManualBlock; query: string }) {
  // Handled first, because HelpBlockView takes only the other kinds of block.
  if (block.k === 'dataPath') return <DataPath />;
  return <HelpBlockView b={block} hi={(text) => highlight(text, query)} />;
}
