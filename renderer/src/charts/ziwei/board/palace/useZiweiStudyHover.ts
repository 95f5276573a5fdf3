/*
 * Adapts the shared useStudyHover hook to a Zi Wei board. RULES turns an event and the palace's
 * `dizhi` into a target and gives that target a key; the wrapper flattens the hook's event into
 * one object for `onStudyHover`.
 */
import {
  type StudyHoverEvent,
  type StudyHoverHandlers,
  useStudyHover,
} from '../../../useStudyHover';

type ZiweiTarget =
  | { kind: 'palace'; dizhi: string }
  | { kind: 'star'; dizhi: string; starName: string };

/** The pointer rests on a palace or a star of a Zi Wei board. */
export type ZiweiStudyHover = ZiweiTarget & { x: number; y: number };

const RULES = {
  resolve(event: { target: EventTarget | null }, dizhi: string): ZiweiTarget {
    // Searches upward from the element that was hit; without a named star there, the target is the
    // palace.
    const chip = event.target instanceof Element ? event.target.closest('[data-star]') : null;
    const starName = chip?.getAttribute('data-star');
    return starName ? { kind: 'star', dizhi, starName } : { kind: 'palace', dizhi };
  },
  // The star 太阳 in 子 gives `star:子:太阳`, so the same name in another palace has another key.
  keyOf(target: ZiweiTarget): string {
    return target.kind === 'star'
      ? `star:${target.dizhi}:${target.starName}`
      : `palace:${target.dizhi}`;
  },
};

export function useZiweiStudyHover(
  on: boolean,
  onStudyHover?: (hover: ZiweiStudyHover | null) => void,
  onStudyProbe?: () => void,
): StudyHoverHandlers<string> {
  // Stays undefined without a callback, and a null event is passed on as null.
  const commit =
    onStudyHover &&
    ((event: StudyHoverEvent<ZiweiTarget> | null) =>
      onStudyHover(event && { x: event.x, y: event.y, ...event.target }));
  return useStudyHover(on, commit, onStudyProbe, RULES);
}
