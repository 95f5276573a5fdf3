import { useLoading } from '../../ui/useLoading';
import { type CaseCtx, studySentCases } from '../cases/caseCtx';
import { chartContext } from '../question/chartContext';

/**
 * False if the charts of the next question leave no room for the skill in the user's own model, so
 * that the question goes without it.
 */
export function useSkillRoom(
  skillId: string | undefined,
  cases: readonly CaseCtx[],
  isBesideBoard: boolean,
): boolean {
  const { value: hasRoom = true } = useLoading(
    async () => {
      if (skillId === undefined) return true;
      const context = chartContext(studySentCases(cases), isBesideBoard);
      return desk.materials.hasRoomForSkill(context);
    },
    [skillId, cases, isBesideBoard],
    // Another model may have been chosen.
    { subjects: ['settings'], keepsOld: true },
  );
  return skillId === undefined || hasRoom;
}
