import { useState } from 'react';
import { refused } from '../manager/useChanges';
import { readCaseCategories, useCaseCategories } from './categoryDictionary';
import { caseCategoryLabel, defaultCaseCategoryName } from './categoryNames';
import { useCategoryEditing } from './useCategoryEditing';

/** The category that a form is about to file a case under. */
export interface CategoryChoice {
  name: string;
  /** Also ends the new one that was being typed. */
  pick: (name: string) => void;
  /** The name of a new one while it is typed. */
  entry: string | undefined;
  setEntry: (text: string | undefined) => void;
  isBusy: boolean;
  message: string;
  tell: (message: string) => void;
  /** Makes the new one and picks it. Undefined when that cannot be; the message says why. */
  create: () => Promise<string | undefined>;
  /** The name to file under. One that was typed and not confirmed counts. */
  settle: () => Promise<string | undefined>;
}

/** Undefined starts as 其他. */
export function useCategoryChoice(start?: string): CategoryChoice {
  const { rows } = useCaseCategories();
  const { add, isBusy } = useCategoryEditing();
  const [picked, setPicked] = useState(start);
  const [entry, setEntry] = useState<string>();
  const [message, tell] = useState('');
  const name = picked ?? defaultCaseCategoryName(rows);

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
