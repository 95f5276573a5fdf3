import { useEffect, useEffectEvent, useRef } from 'react';
import { type CaseCtx, isSameCase } from '../../study/cases/caseCtx';
import { decidePanelReset, plateKeyOf } from '../../study/cases/plateFollowing';

interface PlateFollowing {
  /** Changes are ignored while the panel is closed. */
  isPaused: boolean;
  plateId: string;
  currentCase: CaseCtx | null;
  /**
   * The case of the conversation, or null. `onRebind` then runs only if the board has shown that
   * case until now. Without this field, the board alone decides.
   */
  bound?: CaseCtx | null;
  /** The panel was opened with a chart by its intent. */
  intentBound: boolean;
  userUnbound: boolean;
  onNewSession: () => void;
  onRebind: (currentCase: CaseCtx) => void;
}

interface Followed {
  plateId: string | undefined;
  key: string;
  currentCase: CaseCtx | null;
}

/** Starts a new conversation or updates its case when the board changes. */
export function usePlateFollowing(following: PlateFollowing): void {
  const { isPaused, plateId, currentCase } = following;
  const followed = useRef<Followed>({ plateId: undefined, key: '', currentCase: null });
  const follow = useEffectEvent(() => {
    const { bound, intentBound, userUnbound, onNewSession, onRebind } = following;
    if (!currentCase) return;
    const last = followed.current;
    const currentKey = plateKeyOf(currentCase);
    const { newSession, rebind, nextPlateId, nextKey } = decidePanelReset({
      plateId,
      lastPlateId: last.plateId,
      currentKey,
      lastKey: last.key,
      intentBound,
      userUnbound,
    });
    followed.current = { plateId: nextPlateId, key: nextKey, currentCase };
    // Rules and birthplaces change a chart too, but not its key.
    const isTaken =
      bound === undefined
        ? rebind
        : currentCase !== last.currentCase && isSameCase(bound, last.currentCase);
    if (newSession) onNewSession();
    else if (isTaken) onRebind(currentCase);
  });
  useEffect(() => {
    if (!isPaused) follow();
  }, [isPaused, plateId, currentCase]);
}
