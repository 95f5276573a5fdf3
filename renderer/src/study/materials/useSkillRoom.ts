import { useEffect, useState } from 'react';
import { useArchiveChange } from '../../lib/useArchiveChange';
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
  const [hasRoom, setHasRoom] = useState(true);
  // Another model may have been chosen.
  const [changes, setChanges] = useState(0);
  useArchiveChange(['settings'], () => setChanges((count) => count + 1));
  useEffect(() => {
    if (skillId === undefined) return undefined;
    let isWanted = true;
    const context = chartContext(studySentCases(cases), isBesideBoard);
    desk.materials.hasRoomForSkill(context).then(
      (answer) => isWanted && setHasRoom(answer),
      () => {},
    );
    return () => {
      isWanted = false;
    };
  }, [skillId, cases, isBesideBoard, changes]);
  return skillId === undefined || hasRoom;
}
