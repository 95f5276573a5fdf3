import type { AssetProduct, CustomSkill } from '@vondrel/bridge';
import { type StudyIntent, useActions, useReadApp } from '../../app';
import { customSkillSystem } from '../materials/customSkill';
import { packText } from './packText';

/** Opens the study chat with a question that is not sent yet, or with an entry pack to ask about. */
export function useStudyHandOver() {
  const { setStudyIntent, setPage } = useActions();
  const readApp = useReadApp();

  function open(intent: StudyIntent): void {
    setStudyIntent({ scene: 'study_interpret', ...intent });
    setPage('study');
  }
  const questionFor = (name: string) => `请用技能「${name}」分析`;
  return {
    goRunSkill: (skill: Pick<AssetProduct, 'assetId' | 'name' | 'minCharts'>) =>
      open({ skillId: skill.assetId, skill, question: questionFor(skill.name) }),
    goRunCustomSkill: (skill: CustomSkill) =>
      open({
        customSkillId: skill.id,
        customSkill: skill,
        system: customSkillSystem(skill),
        question: questionFor(skill.name),
      }),

    /** Answers how much text goes along: none of a pack that is not on this computer. */
    goRunEntry: async (bookId: string, bookName: string): Promise<number> => {
      const { page } = readApp();
      const entries = await desk.pack.entries(bookId).catch(() => []);
      const docText = packText(entries);
      // Whoever has gone elsewhere meanwhile stays there.
      if (readApp().page === page) open({ bookId, bookName, ...(docText && { docText }) });
      return docText.length;
    },

    /** Text selected in a book. */
    askAiAboutSelection: (
      question: string,
      { bookId, bookName, bookChapter }: Record<'bookId' | 'bookName' | 'bookChapter', string>,
    ) => open({ question, bookId, ...(bookName && { bookName }), bookChapter }),
  };
}
