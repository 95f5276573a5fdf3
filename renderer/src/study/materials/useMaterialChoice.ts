import type { CustomSkill } from '@vondrel/bridge';
import { useState } from 'react';
import type { StudyIntent } from '../../app';
import type { RefBook } from './refBooks';
import type { OfficialSkill } from './officialSkills';
import type { StudyCatalogue } from './useStudyCatalogue';

/** One skill at a time: of the service, or the user's own. */
export type SkillChoice = { official: string } | { custom: number } | null;

export interface MaterialChoice {
  books: readonly RefBook[];
  setBooks: (books: readonly RefBook[]) => void;
  skillChoice: SkillChoice;
  setSkillChoice: (choice: SkillChoice) => void;
  /** What was chosen, as far as it is there. */
  skill: OfficialSkill | undefined;
  customSkill: CustomSkill | undefined;
  /** It was deleted since. */
  isSkillGone: boolean;
}

/**
 * The reference books and the skill of the next questions. What another page hands over is known
 * before the catalogue is read.
 */
export function useMaterialChoice(
  { skills, customSkills }: StudyCatalogue,
  handed?: StudyIntent | null,
): MaterialChoice {
  const [books, setBooks] = useState(() => booksOf(handed));
  const [skillChoice, setSkillChoice] = useState(() => skillOf(handed));
  const officialId = skillChoice && 'official' in skillChoice ? skillChoice.official : undefined;
  const customId = skillChoice && 'custom' in skillChoice ? skillChoice.custom : undefined;
  const known = customSkills ?? (handed?.customSkill ? [handed.customSkill] : []);
  const customSkill = known.find(({ id }) => id === customId);
  return {
    books,
    setBooks,
    skillChoice,
    setSkillChoice,
    skill:
      officialId === undefined
        ? undefined
        : (skills.find(({ assetId }) => assetId === officialId) ?? {
            assetId: officialId,
            name: officialId,
            minCharts: 0,
            ...(handed?.skill?.assetId === officialId && handed.skill),
          }),
    customSkill,
    isSkillGone: customId !== undefined && customSkills !== undefined && !customSkill,
  };
}

function booksOf(handed: StudyIntent | null | undefined): readonly RefBook[] {
  const { bookId, bookName } = handed ?? {};
  return bookId && bookName ? [{ assetId: bookId, name: bookName }] : [];
}

function skillOf(handed: StudyIntent | null | undefined): SkillChoice {
  const { skillId, customSkillId } = handed ?? {};
  if (customSkillId !== undefined) return { custom: customSkillId };
  return skillId ? { official: skillId } : null;
}
