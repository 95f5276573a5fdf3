import type { CustomSkill } from '@vondrel/bridge';
import { useState } from 'react';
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

/** The reference books and the skill of the next questions. */
export function useMaterialChoice({ skills, customSkills }: StudyCatalogue): MaterialChoice {
  const [books, setBooks] = useState<readonly RefBook[]>([]);
  const [skillChoice, setSkillChoice] = useState<SkillChoice>(null);
  const officialId = skillChoice && 'official' in skillChoice ? skillChoice.official : undefined;
  const customId = skillChoice && 'custom' in skillChoice ? skillChoice.custom : undefined;
  const customSkill = customSkills?.find(({ id }) => id === customId);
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
          }),
    customSkill,
    isSkillGone: customId !== undefined && customSkills !== undefined && !customSkill,
  };
}
