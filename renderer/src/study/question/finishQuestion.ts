import type { RelayContext } from '@vondrel/bridge';
import type { CaseCtx } from '../cases/caseCtx';
import { sentChartOf } from '../cases/sentChart';
import type { Question } from '../conversation/sendQuestion';
import { withCustomSkillPrompt } from '../materials/customSkill';
import type { MaterialChoice } from '../materials/useMaterialChoice';

/** Adds the books and the skill that the user has chosen to a question. */
export function finishQuestion(
  text: string,
  context: RelayContext,
  sent: readonly CaseCtx[],
  { books, skill, customSkill }: Pick<MaterialChoice, 'books' | 'skill' | 'customSkill'>,
  sentText = text,
): Question {
  return {
    text,
    sentText: withCustomSkillPrompt(sentText, customSkill),
    context: {
      ...context,
      ...(books.length > 0 && {
        books: books.map(({ assetId }) => assetId),
        bookNames: books.map(({ name }) => name),
      }),
    },
    ...(skill && { skill: { id: skill.assetId, name: skill.name } }),
    charts: sent.map(sentChartOf),
  };
}
