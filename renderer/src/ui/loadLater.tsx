import { type ComponentType, useEffect, useState } from 'react';
import { reportError } from '../lib/reportError';

/**
 * A component whose code is loaded when it is first shown. It renders nothing until then. React's
 * `lazy` isn't used, because its fallback stays for 300 ms even if the code arrives sooner.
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
