import { account } from './guide/account';
import { cases } from './guide/cases';
import { chat } from './guide/chat';
import { desktop } from './guide/desktop';
import { faq } from './guide/faq';
import { glossary } from './guide/glossary';
import { mobile } from './guide/mobile';
import { skill } from './guide/skill';
import type { GuideChapter } from './guide/types';
import { what } from './guide/what';

export type HelpFocus = 'study' | 'ziwei' | 'bazi' | 'liuyao' | 'qimen';

/** The section at which the guide opens beside each page. */
export const FOCUS: Readonly<Record<HelpFocus, { chapter: string; section: string }>> = {
  ziwei: { chapter: 'cases', section: 'case-chart' },
  bazi: { chapter: 'cases', section: 'case-chart' },
  liuyao: { chapter: 'cases', section: 'case-liuyao-qimen' },
  qimen: { chapter: 'cases', section: 'case-liuyao-qimen' },
  study: { chapter: 'chat', section: 'chat-what' },
};

export const STUDY_GUIDE_FOOTER = 'Vondrel · 传统文化研习辅助工具';

/** The guide to the AI. Labels on the screen are quoted in 「」 exactly as they are shown. */
export const STUDY_GUIDE: readonly [GuideChapter, ...GuideChapter[]] = [
  what,
  glossary,
  skill,
  chat,
  cases,
  desktop,
  mobile,
  account,
  faq,
];
