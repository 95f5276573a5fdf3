import { sameBirth } from '../../birth/sameBirth';
import { isPersonSystem, normalizeStudySystem } from '../studySystem';
import { type CaseCtx, caseHasChart, studyCaseSystem } from './caseCtx';
import { buildCasePayload, caseOfPerson, type ChartRules } from './makeCase';
import { isOn, sentChartOf } from './sentChart';
import { type CaseDesc, type CaseSnapshot, normalizeCaseSnapshot } from './studyMeta';

/** The stored form of a case. It has enough data to show the case without the archive. */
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
 * The name and the time of a stored case, without reading the archive. Any field may be missing.
 */
export const citedOfDesc = ({ uid, name, bornDate, stepped, snap }: CaseDesc) => ({
  uid: textOf(uid),
  name: textOf(name) || '未命名',
  bornDate: textOf(bornDate),
  isStepped: stepped,
  person: normalizeCaseSnapshot(snap)?.person,
});

/**
 * Rebuilds a stored case from the archive, else from the stored copy, else with only its name. A
 * stepped hour stays as it was. Never rejects.
 */
export async function caseOfDesc(desc: CaseDesc, rules: ChartRules): Promise<CaseCtx> {
  const system = desc.qimen ? 'qimen' : normalizeStudySystem(desc.system);
  const snap = normalizeCaseSnapshot(desc.snap);
  const { uid, name, bornDate } = citedOfDesc(desc);
  const card: CaseCtx = {
    uid,
    name,
    gender: desc.gender === 'female' ? 'female' : 'male',
    bornDate,
    system,
    chart: null,
  };
  if (!isPersonSystem(system) && (desc.qimen || snap?.docText)) {
    return { ...card, [system === 'qimen' ? 'qimenText' : 'liuyaoText']: snap?.docText };
  }
  const person = isPersonSystem(system) ? snap?.person : undefined;
  const row = uid ? await desk.db.getPerson(uid).catch(() => null) : null;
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

/**
 * Rebuilds a case of a report with the name, the birth and the `board` of which the report speaks. One
 * that was stored without its birth gets the present birth and no `reported`.
 */
export async function caseOfReport(desc: CaseDesc, rules: ChartRules): Promise<CaseCtx> {
  const { uid, name, board, snap } = desc;
  const { person, docText } = normalizeCaseSnapshot(snap) ?? {};
  const isKept = Boolean(person || docText);
  const now = await caseOfDesc(isKept ? { ...desc, uid: '' } : desc, rules);
  // If the birth was corrected since, the present chart doesn't belong to the text.
  const then = textOf(desc.bornDate).trim();
  const isChanged = !isKept && then !== '' && now.bornDate.trim() !== then;
  const row = isChanged ? await desk.db.getPerson(textOf(uid)).catch(() => null) : null;
  // The same birth may have been entered again in the other calendar.
  const formers = (['EN', 'CN'] as const).flatMap((dateType) =>
    row ? caseOfPerson({ ...row, bornDate: then, dateType }, studyCaseSystem(now), rules) : [],
  );
  // A 紫微 board stays the same within a double hour.
  const isOther =
    isChanged && !formers.some((former) => isOn(sentChartOf(now), sentChartOf(former)));
  const party = isOther
    ? { ...(await caseOfDesc({ ...desc, uid: '' }, rules)), gender: now.gender }
    : now;
  return { ...party, uid, name: textOf(name) || party.name, ...(isKept && { reported: board }) };
}

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');
