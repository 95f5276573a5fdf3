/*
 * Binds the window operations for floating windows and for merging their tabs into the main
 * window. Most go straight to `floats` or to the tab merge created here; those that concern the
 * calling window itself take it from the sender.
 */
import type { ShellMessages } from '@vondrel/shell';
import type { Floats } from '../windows/floats';
import { createTabMerge } from '../windows/tabMerge';
import { bindHandlers } from './bind';

export function registerFloatIpc(messages: ShellMessages, floats: Floats): void {
  const tabs = createTabMerge(floats.getMainWindow);

  bindHandlers(messages, {
    window: {
      createFloat: floats.createFloatWindow,
      closeFloat: floats.closeFloat,
      getFloatPayload: {
        // A sender may have no window; the page then gets an answer with an error instead of a
        // rejection.
        fromPage: ({ window }) =>
          window
            ? { ok: true, payload: floats.takePayload(window) }
            : { ok: false, error: 'no window' },
      },
      reportTabRect: tabs.reportTabRect,
      getMainTabRect: async () => ({ ok: true, rect: await tabs.getMainTabRect() }),
      mergeHover: tabs.mergeHover,
      moveFloatTo: {
        // Pages may send fractions: 10.6 becomes 11. Without a window, nothing happens.
        fromPage: ({ window }, x, y) => window?.setPosition(Math.round(x), Math.round(y)),
      },
      mergeTab: tabs.mergeTab,
      broadcastSetting: {
        fromPage: ({ window }, change) => {
          // Pages send it without an answer, so a malformed one is dropped rather than refused.
          if (change?.key && typeof change.key === 'string' && typeof change.value === 'string') {
            // The sending window goes along, so that the receiver can tell where the change came
            // from.
            floats.broadcastSettingToFloats(change, window);
          }
        },
      },
    },
  });
}
