import type { KbEntryRow } from '@vondrel/bridge';
import type { StudyFacts } from '../../../charts/studyFacts';

const FACTS = '【事实】';
const READING = '【简要解读】';

/** The chart that a note is about. */
export interface NotedChart {
  personUid: string | undefined;
  /** Shown above the facts if it isn't the birth stored for that person. */
  birth: string | undefined;
}

/**
 * Saves the facts of an element as the user's own note, one for each element of a chart. If the
 * note has been changed, it is replaced only if `mayReplace` resolves to true.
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
  // Leaves out `note`, so that a remark that the user has added since is kept.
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
      // Above the heading, because older notes end with heading and reading and count as unchanged.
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
 * The facts differ with the year and the style of the chart, so only the text around them is
 * compared. It differs if the user has edited it, or if the birth was corrected.
 */
const isOther = (note: KbEntryRow, { title, brief }: StudyFacts): boolean =>
  !note.title?.startsWith(title) ||
  !note.body?.startsWith(`${FACTS}\n`) ||
  !note.body.endsWith(`\n${READING}\n${brief}`);
