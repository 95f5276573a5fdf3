import type { Subject } from './subject';
import { accounts } from './subjects/accounts';
import { answers } from './subjects/answers';
import { archive } from './subjects/archive';
import { assets } from './subjects/assets';
import { coins } from './subjects/coins';
import { earnings } from './subjects/earnings';
import { exams } from './subjects/exams';
import { messages } from './subjects/messages';
import { notes } from './subjects/notes';
import { notices } from './subjects/notices';
import { packs } from './subjects/packs';
import { researchers } from './subjects/researchers';
import { topics } from './subjects/topics';
import { usage } from './subjects/usage';

/**
 * All subjects of the service. Sample data is added in this order, because later samples use
 * earlier ones.
 */
export const SUBJECTS: Readonly<Record<string, Subject>> = {
  accounts,
  notices,
  coins,
  researchers,
  topics,
  exams,
  messages,
  earnings,
  archive,
  notes,
  usage,
  answers,
  assets,
  packs,
};
