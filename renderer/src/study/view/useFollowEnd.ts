import { useEffect, useLayoutEffect, useRef } from 'react';
import { bringBack, placeIn } from './readingPlace';

/** The distance from the end, in pixels, that still counts as the end. */
const NEAR = 24;
const BACK_KEYS = ['ArrowUp', 'PageUp', 'Home'];

/**
 * Keeps the end of a growing list in view, until the user scrolls back or selects text. Each new
 * value of `asked` scrolls to the end again; null means that nothing is growing.
 */
export function useFollowEnd<Box extends HTMLElement>(asked: unknown) {
  const box = useRef<Box>(null);
  const follows = useRef(true);
  const followed = useRef<unknown>(null);
  /** Where the list was last scrolled to its end. */
  const endedAt = useRef(0);

  const toEnd = (element: Box) => {
    element.scrollTop = element.scrollHeight;
    endedAt.current = element.scrollTop;
  };

  useEffect(() => {
    const element = box.current;
    const list = element?.firstElementChild;
    if (!element || !list) return undefined;
    const end = new AbortController();
    const listen = <Name extends keyof HTMLElementEventMap>(
      name: Name,
      onEvent: (event: HTMLElementEventMap[Name]) => void,
    ) => element.addEventListener(name, onEvent, { signal: end.signal, passive: true });
    // Scroll events alone are not enough, because the position also changes when a message becomes
    // shorter.
    const leave = () => (follows.current = false);
    const sizeNow = () => `${element.clientWidth} ${element.clientHeight}`;
    let size = sizeNow();
    /** Where the user reads, if that is not the end. */
    let place: ReturnType<typeof placeIn>;
    const look = () => {
      // A new size moves the texts, too. The observer then scrolls to where they were.
      if (size !== sizeNow()) return;
      const { scrollTop, clientHeight, scrollHeight } = element;
      if (scrollTop + clientHeight >= scrollHeight - NEAR) follows.current = true;
      // Something else has scrolled up, for example the browser's search.
      else if (scrollTop < endedAt.current) leave();
      place = follows.current ? undefined : placeIn(element, list);
    };
    listen('wheel', ({ deltaY }) => deltaY < 0 && leave());
    listen('keydown', ({ key }) => BACK_KEYS.includes(key) && leave());
    // The target is the element itself if the user presses its scroll bar.
    listen('pointerdown', ({ target }) => target === element && leave());
    listen('pointerup', look);
    // A button may unfold text, which the user wants to read from the start.
    listen('click', ({ target }) => (target as Element).closest('button, summary') && leave());
    listen('scroll', look);

    const observer = new ResizeObserver(() => {
      const isGrowing = followed.current !== null;
      if (isGrowing && follows.current && !hasSelection(element)) toEnd(element);
      else if (!follows.current && place && size !== sizeNow()) bringBack(element, place);
      size = sizeNow();
    });
    observer.observe(list);
    observer.observe(element);
    return () => {
      observer.disconnect();
      end.abort();
    };
  }, []);

  useLayoutEffect(() => {
    // The effect also runs when a hidden list is shown again, which must keep its position.
    if (followed.current === asked) return;
    followed.current = asked;
    if (asked === null) return;
    follows.current = true;
    if (box.current) toEnd(box.current);
  }, [asked]);
  return box;
}

function hasSelection(element: HTMLElement): boolean {
  const selection = getSelection();
  return selection !== null && !selection.isCollapsed && element.contains(selection.anchorNode);
}
