import { useEffect, useRef } from 'react';
import { useApp } from '../../app';
import { restateBirths } from '../../archive/birthRecord';
import { reportError } from '../../lib/reportError';
import { readSetting } from '../../settings/table';

const RULES = ['mingpan.zishi', 'mingpan.leapMonth', 'mingpan.bazi.splitzi'] as const;

/** One after the other: the rule that was chosen last has the last word. */
let work = Promise.resolve();

/** What the archive says of a birth follows the rules that are changed on this page. */
export function useRestatedBirths(): void {
  const settings = useApp((app) => app.settings);
  const rules = RULES.map((key) => readSetting(settings, key)).join();
  const followed = useRef(rules);
  useEffect(() => {
    if (followed.current === rules) return;
    followed.current = rules;
    work = work
      .then(() => restateBirths(settings))
      .catch((error: unknown) => reportError('档案未能按新的规则更新', error));
  }, [rules, settings]);
}
