import type { Shell } from '@vondrel/shell';
import type { HandlersOf } from '../lib/handlersOf';
import type { Floats } from './floats';
import { createLeftTabs } from './leftTabs';
import { MAIN_WINDOW_SIZE } from './mainWindow';
import { createTabMerge } from './tabMerge';
import { noteWindowColor } from './windowColor';

/**
 * Connects the requests of pages about windows to the code that carries them out. Entries with
 * `fromPage` also get the sender, because they act on its window or need to know it. The kept tabs
 * and the merging of tabs share one lookup of the main window, which comes from `floats`.
 */
export function windowHandlers(
  shell: Pick<Shell, 'app' | 'windows'>,
  floats: Floats,
): HandlersOf<'window'> {
  const leftTabs = createLeftTabs(shell, floats.getMainWindow);
  const tabs = createTabMerge(floats.getMainWindow);

  return {
    restoreSize: {
      fromPage: ({ window }) => window?.setSize(MAIN_WINDOW_SIZE.width, MAIN_WINDOW_SIZE.height),
    },
    createFloat: floats.createFloatWindow,
    closeFloat: floats.closeFloat,
    getFloatPayload: {
      // `takePayload` empties the store and lets the waiting `createFloatWindow` succeed, after
      // which the old window may drop its tab. `keepHanded` therefore follows in the same turn,
      // before that answer can go out. When the page is gone, the payload is put back with the
      // current tabs, so that the next page in this window can take it.
      fromPage: (sender) => {
        const { window } = sender;
        if (!window) return { ok: false, error: 'no window' };
        const payload = floats.takePayload(window);
        if (!payload) return { ok: true };
        leftTabs.keepHanded(window, payload);
        sender.onPageGone(() => floats.giveBack(window, leftTabs.asTheyStand(window, payload)));
        return { ok: true, payload };
      },
    },
    keepTabs: {
      fromPage: ({ window }, tabs) => window && leftTabs.keep(window, tabs),
    },
    getLeftTabs: leftTabs.get,
    leftTabsAdopted: leftTabs.adopted,
    reportTabRect: tabs.reportTabRect,
    getMainTabRect: async () => ({ ok: true, rect: await tabs.getMainTabRect() }),
    mergeHover: tabs.mergeHover,
    moveFloatTo: {
      // A dragged position may have fractions: 10.5 becomes 11.
      fromPage: ({ window }, x, y) => window?.setPosition(Math.round(x), Math.round(y)),
    },
    mergeTab: { fromPage: ({ window }, payload) => tabs.mergeTab(payload, window) },
    broadcastSetting: {
      // A message with the value `1` instead of `'1'` is dropped.
      fromPage: ({ window }, change) => {
        // Pages don't wait for an answer, so a malformed message is dropped and not refused.
        if (change?.key && typeof change.key === 'string' && typeof change.value === 'string') {
          floats.broadcastSettingToFloats(change, window);
        }
        // Runs even if the message was dropped.
        if (window) void noteWindowColor(window);
      },
    },
  };
}
