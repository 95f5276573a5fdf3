import type { CustomSkill } from '@vondrel/bridge';
import { useEffect, useState } from 'react';
import { type StudyIntent, useApp } from '../../app';
import { readSetting } from '../../settings/table';
import { addRefBook, type RefBook } from './refBooks';
import type { OfficialSkill } from './officialSkills';
import type { StudyCatalogue } from './useStudyCatalogue';

/** The id of the chosen skill: one of the service, or one of the user's own. */
export type SkillChoice = { official: string } | { custom: number } | null;

/** The choice in each place of this window. It is kept while the user visits other pages. */
const chosen = new Map<string, { books: readonly RefBook[]; skillChoice: SkillChoice }>();

export interface MaterialChoice {
  books: readonly RefBook[];
  setBooks: (books: readonly RefBook[]) => void;
  skillChoice: SkillChoice;
  setSkillChoice: (choice: SkillChoice) => void;
  /** The chosen skill; undefined if it doesn't exist or isn't loaded yet. */
  skill: OfficialSkill | undefined;
  customSkill: CustomSkill | undefined;
  /** The chosen skill was deleted meanwhile. */
  isSkillGone: boolean;
}

/**
 * The reference books and the skill for the next questions. Those that another page passes are
 * available before the catalogue is loaded.
 */
export function useMaterialChoice(
  place: string,
  { skills, customSkills }: StudyCatalogue,
  handed?: StudyIntent | null,
): MaterialChoice {
  const isByok = useApp((app) => readSetting(app.settings, 'ai.channel') === 'byok');
  /** The online service gets only a book's name, but the user's own provider would get its text. */
  const citable = (list: readonly RefBook[]) =>
    isByok ? list.filter(({ isForReading }) => !isForReading) : list;
  const [books, setBooks] = useState(() =>
    booksOf(handed, citable(chosen.get(place)?.books ?? [])),
  );
  const [skillChoice, setSkillChoice] = useState(
    () => skillOf(handed) ?? chosen.get(place)?.skillChoice ?? null,
  );
  const [shownPlace, setShownPlace] = useState(place);
  if (shownPlace !== place) {
    setShownPlace(place);
    const there = chosen.get(place);
    setBooks(there?.books ?? []);
    // The user's own skill also applies to a chart for which nothing was chosen yet.
    const isOwn = skillChoice !== null && 'custom' in skillChoice;
    setSkillChoice(there ? there.skillChoice : isOwn ? skillChoice : null);
  }
  useEffect(() => void chosen.set(place, { books, skillChoice }), [place, books, skillChoice]);
  const officialId = skillChoice && 'official' in skillChoice ? skillChoice.official : undefined;
  const own = skillChoice && 'custom' in skillChoice ? skillChoice.custom : undefined;
  const known = customSkills ?? (handed?.customSkill ? [handed.customSkill] : []);
  const customSkill = known.find(({ id }) => id === own);
  return {
    books: citable(books),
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
    isSkillGone: own !== undefined && customSkills !== undefined && !customSkill,
  };
}

function booksOf(
  handed: StudyIntent | null | undefined,
  books: readonly RefBook[],
): readonly RefBook[] {
  const { bookId, bookName, bookChapter } = handed ?? {};
  if (!bookId || !bookName) return books;
  const isForReading = bookChapter !== undefined;
  return addRefBook(books, { assetId: bookId, name: bookName, isForReading });
}

function skillOf(handed: StudyIntent | null | undefined): SkillChoice {
  const { skillId, customSkillId } = handed ?? {};
  if (customSkillId !== undefined) return { custom: customSkillId };
  return skillId ? { official: skillId } : null;
}
