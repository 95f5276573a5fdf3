import type { KbEntryRow } from '@vondrel/bridge';
import type { StudyFacts } from '../../charts/studyFacts';

const FACTS = '【事实】';
const READING = '【简要解读】';

/**
 * Keeps the facts of an element as the user's own note: one for each element of a chart. A note
 * that the user has rewritten since is replaced only when `mayReplace` says so.
 */
export async function saveStudyNote(
  facts: StudyFacts,
  personUid: string | undefined,
  mayReplace: () => Promise<boolean>,
): Promise<'new' | 'known' | 'kept'> {
  const { title, subtitle, factLines, brief, keywords, cacheKey } = facts;
  const id = `note_study_${cacheKey}`;
  const known = await desk.kb.getEntry(id);
  if (known && isRewritten(known, facts) && !(await mayReplace())) return 'kept';
  // Without `note`, which is the remark that the user may have laid on it since.
  await desk.kb.saveEntry({
    id,
    level: 'self',
    source: 'studynote',
    refId: '',
    section: '',
    title: [title, subtitle].filter(Boolean).join(' · '),
    body: [FACTS, ...factLines, '', READING, brief].join('\n'),
    tags: keywords.join(','),
    fateUid: personUid ?? '',
  });
  return known ? 'known' : 'new';
}

/** The facts differ with the year and the style of the chart; what stands around them does not. */
const isRewritten = (note: KbEntryRow, { title, brief }: StudyFacts): boolean =>
  !note.title?.startsWith(title) ||
  !note.body?.startsWith(`${FACTS}\n`) ||
  !note.body.endsWith(`\n${READING}\n${brief}`);
