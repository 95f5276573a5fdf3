import type { AssetProduct, CustomSkill } from '@vondrel/bridge';
import { type StudyIntent, useActions, useReadApp } from '../../app';
import { asShown } from '../../lib/chinese/display';
import { customSkillSystem } from '../materials/customSkill';
import { systemOfCategory } from '../studySystem';
import { packText } from './packText';

/**
 * Functions that open the study chat with a question, which is not sent yet, or with an entry pack.
 */
export function useStudyHandOver() {
  const { setStudyIntent, setPage } = useActions();
  const readApp = useReadApp();

  function open(intent: StudyIntent): void {
    setStudyIntent({ scene: 'study_interpret', ...intent });
    setPage('study');
  }
  const questionFor = (name: string) => asShown(`请用技能「${name}」分析`);
  return {
    goRunSkill: (skill: Pick<AssetProduct, 'assetId' | 'name' | 'minCharts' | 'category'>) =>
      open({
        skillId: skill.assetId,
        skill,
        system: systemOfCategory(skill.category),
        question: questionFor(skill.name),
      }),
    goRunCustomSkill: (skill: CustomSkill) =>
      open({
        customSkillId: skill.id,
        customSkill: skill,
        system: customSkillSystem(skill),
        question: questionFor(skill.name),
      }),

    /** Resolves to the length of the text that will be sent; 0 if the pack is not installed. */
    goRunEntry: async (bookId: string, bookName: string): Promise<number> => {
      const { page } = readApp();
      const entries = await desk.pack.entries(bookId).catch(() => []);
      const docText = packText(entries);
      // If the user has changed the page meanwhile, it stays.
      if (readApp().page === page) open({ bookId, bookName, ...(docText && { docText }) });
      return docText.length;
    },

    /** Opens the study chat with text that was selected in a book. */
    askAiAboutSelection: (
      question: string,
      { bookId, bookName, bookChapter }: Record<'bookId' | 'bookName' | 'bookChapter', string>,
    ) => open({ question, bookId, ...(bookName && { bookName }), bookChapter }),
  };
}
