import { sameBirth } from '../../birth/sameBirth';
import { isPersonSystem, normalizeStudySystem } from '../studySystem';
import { type CaseCtx, caseHasChart, studyCaseSystem } from './caseCtx';
import { buildCasePayload, caseOfPerson, type ChartRules } from './makeCase';
import { type CaseDesc, type CaseSnapshot, normalizeCaseSnapshot } from './studyMeta';

/** What a conversation keeps of a case, so that it can be shown without the archive. */
export function descOfCase(studied: CaseCtx): CaseDesc {
  const { uid = '', name, gender, bornDate, person, isStepped } = studied;
  const system = studyCaseSystem(studied);
  const docText = studied.qimenText || studied.liuyaoText;
  const known: CaseSnapshot = {
    ...(docText?.trim() && { docText }),
    ...(person && isPersonSystem(system) && { person }),
  };
  const hasMore = Object.keys(known).length > 0;
  return {
    uid,
    name,
    gender,
    bornDate,
    system,
    ...(isStepped && { stepped: true }),
    ...(hasMore && { snap: { ...known, at: new Date().toISOString() } }),
  };
}

/**
 * Rebuilds a stored case from the archive, else from the stored copy, else with only its name. A
 * stepped hour stays as it was. Never rejects.
 */
export async function caseOfDesc(desc: CaseDesc, rules: ChartRules): Promise<CaseCtx> {
  const system = desc.qimen ? 'qimen' : normalizeStudySystem(desc.system);
  const snap = normalizeCaseSnapshot(desc.snap);
  const card: CaseCtx = {
    uid: textOf(desc.uid),
    name: textOf(desc.name) || '未命名',
    gender: desc.gender === 'female' ? 'female' : 'male',
    bornDate: textOf(desc.bornDate),
    system,
    chart: null,
  };
  if (!isPersonSystem(system) && (desc.qimen || snap?.docText)) {
    return { ...card, [system === 'qimen' ? 'qimenText' : 'liuyaoText']: snap?.docText };
  }
  const person = isPersonSystem(system) ? snap?.person : undefined;
  const row = card.uid ? await desk.db.getPerson(card.uid).catch(() => null) : null;
  const current = row && caseOfPerson(row, system, rules);
  const isStepped =
    desc.stepped && person && !(current?.person && sameBirth(current.person, person));
  if (current && caseHasChart(current) && !isStepped) return current;
  if (!person) return card;
  return {
    ...card,
    person,
    ...(isStepped && { isStepped }),
    ...buildCasePayload(person, system, rules),
  };
}

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');
