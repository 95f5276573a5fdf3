import type { HelpBlock } from '../../../ui/HelpBlocks';

/** `dataPath` stands for the database file with a button that copies its place. */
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
