import type { NoteRefPayload, RelayContext } from '@vondrel/bridge';
import { type CaseCtx, caseIdOf, studyCaseSystem, studySentCases } from '../../study/cases/caseCtx';
import type { Question } from '../../study/conversation/sendQuestion';
import { customSkillSystem } from '../../study/materials/customSkill';
import type { MaterialChoice } from '../../study/materials/useMaterialChoice';
import { codesText } from '../../study/notes/noteRefs';
import { chartContext, ZIWEI_MARK } from '../../study/question/chartContext';
import { finishQuestion } from '../../study/question/finishQuestion';
import { studySystemOption, systemOfCategory } from '../../study/studySystem';

interface Asked {
  text: string;
  /** What is sent, if that is more than the user typed. */
  sentText?: string;
  cases: readonly CaseCtx[];
  isReferenced: boolean;
  /** The text that another page handed over. */
  handedText: string | undefined;
  carryZiwei: boolean | undefined;
  /** Keyed by `caseIdOf`. */
  notes: Readonly<Record<string, NoteRefPayload | null>>;
  materials: Pick<MaterialChoice, 'books' | 'skill' | 'customSkill'>;
}

/** A question about the cases that the user has chosen. */
export function pageQuestion(asked: Asked): Question {
  const { text, sentText, cases, isReferenced, handedText, carryZiwei, notes, materials } = asked;
  const sent = isReferenced ? studySentCases(cases) : [];
  const charts = sent.length > 0 ? chartContext(sent) : carryZiwei ? ZIWEI_MARK : {};
  const docText = [handedText, charts.docText].filter(Boolean).join('\n\n');
  const noteRefs = sent.flatMap((each) => notes[caseIdOf(each)] ?? []);
  const places = cases.map((each) =>
    sent.includes(each) ? `第${sent.indexOf(each) + 1}张盘` : '',
  );
  const codes = noteRefs.length > 0 && sent.length > 1 && codesText(places);
  const context: RelayContext = {
    ...charts,
    ...(docText && { docText }),
    ...(noteRefs.length > 0 && { noteRefs }),
    ...(codes && { personalContext: `${charts.personalContext}\n${codes}` }),
  };
  return finishQuestion(text, context, sent, materials, sentText);
}

/** How many charts the chosen skill needs. */
export const skillMinimum = ({
  skill,
  customSkill,
}: Pick<MaterialChoice, 'skill' | 'customSkill'>): number =>
  customSkill ? 1 : (skill?.minCharts ?? 0);

/** The warning for a skill that was written for other charts; empty if it fits. */
export function mismatchText(
  { skill, customSkill }: Pick<MaterialChoice, 'skill' | 'customSkill'>,
  studied: CaseCtx | undefined,
): string {
  const wanted = customSkill ? customSkillSystem(customSkill) : systemOfCategory(skill?.category);
  if (!wanted || !studied || wanted === studyCaseSystem(studied)) return '';
  const { label } = studySystemOption(studyCaseSystem(studied));
  return `这是${studySystemOption(wanted).label}技能，当前带的是${label}盘面`;
}

/** The message for a skill that has fewer charts than it needs. */
export function shortageText(
  name: string,
  minimum: number,
  charts: number,
  isReferenced: boolean,
): string {
  const why =
    minimum > 1
      ? `「${name}」是双盘技能，需要 ${minimum} 张命盘`
      : `「${name}」需要 ${minimum} 张命盘`;
  const count = minimum > 1 ? ` ${minimum} 个` : '';
  const how = isReferenced
    ? `请点上方「还没有案例 · [从档案库选择]」/「+ 添加案例」绑定${count}档案库中已排好的命盘后再发送。`
    : `当前「引用案例」是关闭状态（提问不带盘）——请先点开它，再绑定${count}案例。`;
  return `${why}，本次只带了 ${charts} 张。\n\n${how}\n\n技能不会自行排盘，缺盘强行运行只会得到凭空编造的解读。`;
}
