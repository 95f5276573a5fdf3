import { useReducer } from 'react';

/**
 * The value of a tab or another place. Unlike state, it is still there when the user comes back from
 * another page; it is lost when the window is closed.
 */
export function useWindowValue<Value>(
  values: Map<string, Value>,
  place: string,
): [value: Value | undefined, change: (value: Value | undefined) => void] {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const change = (value: Value | undefined) => {
    if (value === undefined) values.delete(place);
    else values.set(place, value);
    redraw();
  };
  return [values.get(place), change];
}
