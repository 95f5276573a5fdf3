import { useEffect, useLayoutEffect, useRef } from 'react';

/** From here on the end counts as reached. */
const NEAR = 24;
const BACK_KEYS = ['ArrowUp', 'PageUp', 'Home'];

/**
 * Keeps the end of a growing list in sight, until the user goes back to read or selects a text.
 * `asked` changes with each question, which brings the end into sight again; null while nothing grows.
 */
export function useFollowEnd<Box extends HTMLElement>(asked: unknown) {
  const box = useRef<Box>(null);
  const follows = useRef(true);
  const followed = useRef<unknown>(null);

  useEffect(() => {
    const element = box.current;
    const list = element?.firstElementChild;
    if (!element || !list) return undefined;
    const end = new AbortController();
    const listen = <Name extends keyof HTMLElementEventMap>(
      name: Name,
      onEvent: (event: HTMLElementEventMap[Name]) => void,
    ) => element.addEventListener(name, onEvent, { signal: end.signal, passive: true });
    // The place alone does not tell: it also moves when a message becomes shorter.
    const leave = () => (follows.current = false);
    const look = () => {
      const { scrollTop, clientHeight, scrollHeight } = element;
      if (scrollTop + clientHeight >= scrollHeight - NEAR) follows.current = true;
    };
    listen('wheel', ({ deltaY }) => deltaY < 0 && leave());
    listen('keydown', ({ key }) => BACK_KEYS.includes(key) && leave());
    // Its scroll bar is held.
    listen('pointerdown', ({ target }) => target === element && leave());
    listen('pointerup', look);
    // What it folds out is to be read from its beginning.
    listen('click', ({ target }) => (target as Element).closest('button, summary') && leave());
    listen('scroll', look);

    const observer = new ResizeObserver(() => {
      const isGrowing = followed.current !== null;
      if (isGrowing && follows.current && !hasSelection(element))
        element.scrollTop = element.scrollHeight;
    });
    observer.observe(list);
    observer.observe(element);
    return () => {
      observer.disconnect();
      end.abort();
    };
  }, []);

  useLayoutEffect(() => {
    // Shown again, a list stays where it was.
    if (followed.current === asked) return;
    followed.current = asked;
    if (asked === null) return;
    follows.current = true;
    if (box.current) box.current.scrollTop = box.current.scrollHeight;
  }, [asked]);
  return box;
}

function hasSelection(element: HTMLElement): boolean {
  const selection = getSelection();
  return selection !== null && !selection.isCollapsed && element.contains(selection.anchorNode);
}
