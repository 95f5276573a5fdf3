import type { HelpBlock } from '../../../ui/HelpBlocks';

/** `dataPath` shows the path of the database file, with a button that copies it. */
export type ManualBlock = HelpBlock | { k: 'dataPath' };

export interface HelpSection {
  /** Unique in the whole document. */
  id: string;
  title: string;
  blocks: readonly ManualBlock[];
}

export interface HelpChapter {
  id: string;
  title: string;
  desc?: string;
  sections: readonly [HelpSection, ...HelpSection[]];
}
