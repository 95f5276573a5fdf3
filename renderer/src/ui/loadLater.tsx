import { type ComponentType, useEffect, useState } from 'react';
import { reportError } from '../lib/reportError';

/**
 * A component whose code is loaded when it is first shown; until then there is nothing. React's own
 * `lazy` lets the user wait 300 ms for it, however soon the code is there.
 */
export function loadLater<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
): ComponentType<Props> {
  let Loaded: ComponentType<Props> | undefined;
  return function LoadedLater(props: Props) {
    const [, redraw] = useState(false);
    useEffect(() => {
      if (Loaded) return;
      load().then(
        (component) => {
          Loaded = component;
          redraw(true);
        },
        (error: unknown) => reportError('界面未能加载', error),
      );
    }, []);
    return Loaded && <Loaded {...props} />;
  };
}
