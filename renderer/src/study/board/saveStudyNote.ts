import type { StudyFacts } from '../../charts/studyFacts';

/** Keeps the facts of an element as the user's own note: one for each element of a chart. */
export async function saveStudyNote(facts: StudyFacts, personUid = ''): Promise<'new' | 'known'> {
  const { title, subtitle, factLines, brief, keywords, cacheKey } = facts;
  const id = `note_study_${cacheKey}`;
  const known = await desk.kb.getEntry(id);
  // Without `note`, which is the remark that the user may have laid on it since.
  await desk.kb.saveEntry({
    id,
    level: 'self',
    source: 'studynote',
    refId: '',
    section: '',
    title: [title, subtitle].filter(Boolean).join(' · '),
    body: ['【事实】', ...factLines, '', '【简要解读】', brief].join('\n'),
    tags: keywords.join(','),
    fateUid: personUid,
  });
  return known ? 'known' : 'new';
}
