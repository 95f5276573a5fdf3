/*
 * Describes the guide's data: chapters hold sections, and sections hold help blocks.
 */
import type { HelpBlock } from '../../../ui/HelpBlocks';

interface GuideSection {
  id: string;
  title: string;
  blocks: readonly HelpBlock[];
}

export interface GuideChapter {
  id: string;
  title: string;
  desc: string;
  sections: readonly GuideSection[];
}
