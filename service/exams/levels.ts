/*
 * Joins the time limit and pass score of an exam with the name of its level.
 */
import { LEVEL_NAMES } from '../researchers';
import { Refusal } from '../subject';

export const ATTEMPTS = 3;

const RULES: Readonly<Record<string, { minutes: number; passScore: number }>> = {
  L1: { minutes: 40, passScore: 80 },
  L2: { minutes: 60, passScore: 85 },
  L3: { minutes: 90, passScore: 90 },
};

export interface Level {
  code: string;
  name: string;
  minutes: number;
  passScore: number;
}

export function levelOf(code: string): Level {
  const [rules, name] = [RULES[code], LEVEL_NAMES[code]];
  // `L4` has a name but no rules, so it is refused like an unknown code.
  if (!rules || !name) throw new Refusal('没有这个级别的认证');
  return { code, name, ...rules };
}
