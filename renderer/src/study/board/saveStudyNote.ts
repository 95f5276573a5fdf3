import type { KbEntryRow } from '@vondrel/bridge';
import type { StudyFacts } from '../../charts/studyFacts';

const FACTS = '【事实】';
const READING = '【简要解读】';

/** Whose chart a note is about. */
export interface NotedChart {
  personUid: string | undefined;
  /** Told first when it is not the birth that the archive has of that person. */
  birth: string | undefined;
}

/**
 * Keeps the facts of an element as the user's own note: one for each element of a chart. A note
 * that says something else by now is replaced only when `mayReplace` says so.
 */
export async function saveStudyNote(
  facts: StudyFacts,
  { personUid, birth }: NotedChart,
  mayReplace: () => Promise<boolean>,
): Promise<'new' | 'known' | 'kept'> {
  const { title, subtitle, factLines, brief, briefIntro, keywords, cacheKey } = facts;
  const id = `note_study_${cacheKey}`;
  const known = await desk.kb.getEntry(id);
  if (known && isOther(known, facts) && !(await mayReplace())) return 'kept';
  // Without `note`, which is the remark that the user may have laid on it since.
  await desk.kb.saveEntry({
    id,
    level: 'self',
    source: 'studynote',
    refId: '',
    section: '',
    title: [title, subtitle].filter(Boolean).join(' · '),
    body: [
      FACTS,
      ...(birth ? [birth] : []),
      ...factLines,
      '',
      // Above the heading: older notes have it right before the reading, and still count as untouched.
      ...(briefIntro ? [briefIntro] : []),
      READING,
      brief,
    ].join('\n'),
    tags: keywords.join(','),
    fateUid: personUid ?? '',
  });
  return known ? 'known' : 'new';
}

/**
 * The facts differ with the year and the style of the chart. What stands around them does not, unless
 * the user has rewritten it, or the birth was corrected.
 */
const isOther = (note: KbEntryRow, { title, brief }: StudyFacts): boolean =>
  !note.title?.startsWith(title) ||
  !note.body?.startsWith(`${FACTS}\n`) ||
  !note.body.endsWith(`\n${READING}\n${brief}`);
