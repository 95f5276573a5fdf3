import { useState } from 'react';
import { useCaseCategories } from './categoryDictionary';
import { defaultCaseCategoryName } from './categoryNames';

/** The category that a form is about to file a case under. Undefined starts as 其他. */
export function useCategoryChoice(start?: string): [string, (name: string) => void] {
  const { rows } = useCaseCategories();
  const [picked, setPicked] = useState(start);
  return [picked ?? defaultCaseCategoryName(rows), setPicked];
}
