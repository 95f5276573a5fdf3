/*
 * Carries out the actions on listed cases, with `system` choosing the part of `desk` that does the
 * work. Filing a single case changes the list ahead of the store, while the bulk filing and the
 * deletion leave the list alone. When a write fails, the user gets an alert and the promise still
 * resolves.
 */
import { errMsg } from '@vondrel/bridge';
import { useActions } from '../../app';
import { CASE_SYSTEM_TEXT, type CaseRow } from '../../archive/cases/caseRows';
import { notesGoAlong } from '../../archive/cases/notesGoAlong';
import { useOpenQimenCase } from '../../archive/cases/useOpenQimenCase';
import { useDialog } from '../../ui/DialogProvider';
import type { Cases, CasesAccess } from './useCases';

export interface CaseActions {
  openCase: (row: CaseRow) => void;
  setOneCaseCategory: (row: CaseRow, category: string) => Promise<void>;
  /** These two resolve to true on success. */
  bulkSetCategory: (rows: readonly CaseRow[], category: string) => Promise<boolean>;
  delCase: (row: CaseRow) => Promise<boolean>;
}

/** The actions on the listed cases. The list reloads by itself after a change. */
export function useCaseActions({ change, reload }: CasesAccess): CaseActions {
  const { alert, confirm } = useDialog();
  const { setLiuyaoFocus, setPage } = useActions();
  const openQimenCase = useOpenQimenCase();
  return {
    openCase({ system, brief }) {
      if (system === 'qimen') return void openQimenCase(brief);
      // The uid is left in the app state, where the six-line page picks it up and clears it.
      setLiuyaoFocus(brief.uid);
      setPage('liuyao');
    },

    async setOneCaseCategory({ system, brief }, category) {
      change((now) => withCategory(now, brief.uid, category));
      try {
        await desk[system].setCaseCategory(brief.uid, category);
      } catch (error) {
        // Drops the category shown too early, and does so before the alert, which waits for the
        // user.
        reload();
        await alert(`分类保存失败：${errMsg(error)}`, '案例分类');
      }
    },

    async bulkSetCategory(rows, category) {
      try {
        const file = async (system: CaseRow['system']) => {
          const uids = rows.filter((row) => row.system === system).map(({ brief }) => brief.uid);
          if (uids.length > 0) await desk.caseCategory.bulkSet(system, uids, category);
        };
        // One rejection makes the answer false, even if the other kind has been filed.
        await Promise.all([file('liuyao'), file('qimen')]);
        return true;
      } catch (error) {
        await alert(`归类失败：${errMsg(error)}`, '案例分类');
        return false;
      }
    },

    async delCase({ system, brief }) {
      const kind = CASE_SYSTEM_TEXT[system];
      // An untitled case is named by its question; without either, the quoted name is left out.
      const name = brief.title || brief.question;
      const question = `确定删除该${kind}案例？${name ? `\n\n「${name}」` : ''}`;
      try {
        // Read inside the `try`, so that a failure here prevents the deletion.
        const notes = await notesGoAlong(brief.uid);
        if (!(await confirm(question + notes, '删除案例'))) return false;
        await desk[system].deleteCase(brief.uid);
        return true;
      } catch (error) {
        await alert(`删除${kind}案例失败：${errMsg(error)}`, '案例');
        return false;
      }
    },
  };
}

function withCategory(cases: Cases, uid: string, category: string): Cases {
  // Briefs with another uid keep their identity; only the match is copied.
  const filed = <Brief extends { uid: string }>(briefs: readonly Brief[]) =>
    briefs.map((brief) => (brief.uid === uid ? { ...brief, category } : brief));
  return { ...cases, liuyao: filed(cases.liuyao), qimen: filed(cases.qimen) };
}
