import { useState } from 'react';
import { refused } from '../manager/useChanges';
import { readCaseCategories, useCaseCategories, useFollowedCategory } from './categoryDictionary';
import { caseCategoryLabel, defaultCaseCategoryName } from './categoryNames';
import { useCategoryEditing } from './useCategoryEditing';

/** The category that is chosen in a form. */
export interface CategoryChoice {
  name: string;
  /** Picks a category and discards a new name that is being typed. */
  pick: (name: string) => void;
  /** The name of a new category while the user types it. */
  entry: string | undefined;
  setEntry: (text: string | undefined) => void;
  isBusy: boolean;
  message: string;
  tell: (message: string) => void;
  /**
   * Creates the new category and picks it. Resolves to undefined if that fails; `message` has the
   * reason.
   */
  create: () => Promise<string | undefined>;
  /**
   * Resolves to the name to save. Creates a new category first if its name was typed but not
   * confirmed.
   */
  settle: () => Promise<string | undefined>;
}

/** Without `start`, the choice begins with 其他. */
export function useCategoryChoice(start?: string): CategoryChoice {
  const { rows } = useCaseCategories();
  const { add, isBusy } = useCategoryEditing();
  const [picked, setPicked] = useState(start);
  const [entry, setEntry] = useState<string>();
  const [message, tell] = useState('');
  const name = picked ?? defaultCaseCategoryName(rows);
  // A new name that is being typed stays.
  useFollowedCategory(name, (moved) => setPicked(moved ?? ''));

  const pick = (chosen: string) => {
    setPicked(chosen);
    setEntry(undefined);
  };
  const create = async () => {
    const outcome = entry?.trim() ? await add(entry) : refused('分类名不能为空');
    if (outcome?.name === undefined) {
      if (outcome) tell(outcome.text);
      return undefined;
    }
    pick(outcome.name);
    tell(`已选中「${caseCategoryLabel(outcome.name)}」`);
    return outcome.name;
  };
  const settle = async () =>
    entry?.trim() ? create() : (picked ?? defaultCaseCategoryName(await readCaseCategories()));
  return { name, pick, entry, setEntry, isBusy, message, tell, create, settle };
}
