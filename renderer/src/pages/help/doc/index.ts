import { analysis } from './analysis';
import { chart } from './chart';
import { content } from './content';
import { faq } from './faq';
import { library } from './library';
import { liuyao } from './liuyao';
import { notes } from './notes';
import { plaza } from './plaza';
import { qimen } from './qimen';
import { settings } from './settings';
import { start } from './start';
import { study } from './study';
import type { HelpChapter } from './types';

/** The manual. Texts from the screen are quoted in 「」, exactly as they appear there. */
export const HELP_DOC: readonly [HelpChapter, ...HelpChapter[]] = [
  start,
  chart,
  liuyao,
  qimen,
  library,
  study,
  analysis,
  content,
  plaza,
  settings,
  faq,
  notes,
];
