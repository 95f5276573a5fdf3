import type { KbEntryRow } from '@vondrel/bridge';
import type { StudyFacts } from '../../../charts/studyFacts';
import { shortHash } from '../../../study/cases/plateFollowing';

/** The chart that a note is about. */
export interface NotedChart {
  personUid: string | undefined;
  /** Shown below the facts, because the person may get another birth later. */
  birth: string;
  /** Whether the birth in such a line has this chart. */
  isChartOf: (birth: string) => boolean;
}

/**
 * Saves the facts of an element as the user's own note, one for each element of a chart. If the user
 * has written into the note, it is replaced only if `mayReplace` resolves to true.
 */
export async function saveStudyNote(
  facts: StudyFacts,
  { personUid, birth, isChartOf }: NotedChart,
  mayReplace: () => Promise<boolean>,
): Promise<'new' | 'known' | 'kept'> {
  const texts = textsOf(facts, birth);
  const generated = await fingerprintOf(texts);
  const usual = `note_study_${facts.cacheKey}`;
  const first = await desk.kb.getEntry(usual);
  const withoutBirth = await fingerprintOf(textsOf(facts));
  const told = first && birthToldIn(first);
  // If the birth was corrected since, the note and the user's remark belong to the former chart. Most
  // notes from before 1.0.0 don't tell the birth, but another chart has another text.
  const isFormer = told
    ? !isChartOf(told)
    : Boolean(first?.generated) &&
      first?.generated !== withoutBirth &&
      first?.generated === (await fingerprintOf(first!));
  const other = `${usual}_${shortHash(birth)}`;
  let ofPresent = await desk.kb.getEntry(other);
  if (!ofPresent && personUid && (!first || isFormer))
    ofPresent = await laterNoteOf(usual, texts.title, { personUid, isChartOf });
  // It stays the one of this birth after the user has deleted the former one.
  const isFirst = !isFormer && !ofPresent;
  const id = isFirst ? usual : (ofPresent?.id ?? other);
  const known = isFirst ? first : ofPresent;
  // A text that differs from what was generated may hold the user's words.
  const before = known?.generated || withoutBirth;
  const present = known && (await fingerprintOf(known));
  const isOwn = present !== before && present !== generated;
  if (known && isOwn && !(await mayReplace())) return 'kept';
  // Leaves out `note`, so that a remark that the user has added since is kept.
  await desk.kb.saveEntry({
    id,
    level: 'self',
    source: 'studynote',
    refId: '',
    section: '',
    ...texts,
    fateUid: personUid ?? '',
    generated,
  });
  return known ? 'known' : 'new';
}

const birthToldIn = ({ body }: Pick<KbEntryRow, 'body'>): string | undefined =>
  /^生辰：.*$/m.exec(body ?? '')?.[0];

/**
 * Finds the note of a corrected birth that has the same chart as the present one, but another minute or
 * place.
 */
async function laterNoteOf(
  usual: string,
  title: string,
  { personUid = '', isChartOf }: Pick<NotedChart, 'personUid' | 'isChartOf'>,
): Promise<KbEntryRow | null> {
  const listed = await desk.kb.listEntries({ source: 'studynote', fateUid: personUid });
  // The id of another element may begin alike, but then it has another title.
  for (const { id } of listed.filter((each) => each.title === title)) {
    const entry = id.startsWith(`${usual}_`) ? await desk.kb.getEntry(id) : null;
    const told = entry && birthToldIn(entry);
    if (told && isChartOf(told)) return entry;
  }
  return null;
}

function textsOf(facts: StudyFacts, birth?: string) {
  const { title, subtitle, factLines, brief, briefIntro, keywords } = facts;
  return {
    title: [title, subtitle].filter(Boolean).join(' · '),
    body: [
      '【事实】',
      ...factLines,
      ...(birth ? [birth] : []),
      '',
      ...(briefIntro ? [briefIntro] : []),
      '【简要解读】',
      brief,
    ].join('\n'),
    tags: keywords.join(','),
  };
}

type Texts = Pick<KbEntryRow, 'title' | 'tags' | 'body'>;

async function fingerprintOf({ title, tags, body }: Texts): Promise<string> {
  const bytes = new TextEncoder().encode(JSON.stringify([title, tags, body]));
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', bytes));
  return Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join('');
}
