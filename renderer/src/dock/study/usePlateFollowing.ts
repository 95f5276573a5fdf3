import { useEffect, useEffectEvent, useRef } from 'react';
import type { CaseCtx } from '../../study/cases/caseCtx';
import { decidePanelReset, plateKeyOf } from '../../study/cases/plateFollowing';

interface PlateFollowing {
  /** Nothing is followed while an answer is awaited, or nobody looks. */
  isPaused: boolean;
  plateId: string;
  current: CaseCtx | null;
  /** The panel was opened with a chart of its own. */
  intentBound: boolean;
  userUnbound: boolean;
  /** The first one comes with the panel itself. */
  onNewSession: (isFirst: boolean) => void;
  onRebind: (current: CaseCtx) => void;
}

/** The conversation follows the board beside it. */
export function usePlateFollowing(following: PlateFollowing): void {
  const { isPaused, plateId, current } = following;
  const followed = useRef({ plateId: undefined as string | undefined, key: '' });
  const follow = useEffectEvent(() => {
    const { intentBound, userUnbound, onNewSession, onRebind } = following;
    const isFirst = followed.current.plateId === undefined;
    const { newSession, rebind, nextPlateId, nextKey } = decidePanelReset({
      plateId,
      lastPlateId: followed.current.plateId,
      currentKey: plateKeyOf(current),
      lastKey: followed.current.key,
      intentBound,
      userUnbound,
    });
    followed.current = { plateId: nextPlateId, key: nextKey };
    if (!current) return;
    if (newSession) onNewSession(isFirst);
    else if (rebind) onRebind(current);
  });
  useEffect(() => {
    if (!isPaused) follow();
  }, [isPaused, plateId, current]);
}
