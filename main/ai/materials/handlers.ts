/*
 * Answers the page's questions about materials and tells open windows when new ones have arrived.
 * Two sources lead to the same notice: a stored skill and an installed pack. Creating the handlers
 * also registers both listeners.
 */
import type { Shell } from '@vondrel/shell';
import type { HandlersOf } from '../../lib/handlersOf';
import { onPackProgress } from '../../packs/progress';
import { push } from '../../windows/push';
import { loadAiConfig } from '../config/store';
import { resolveByokTarget } from '../config/target';
import { hasRoomForSkill } from '../prompt/materialBlocks';
import { whenSkillIsStored } from './skills';
import {
  checkContentUpdates,
  ensureMaterials,
  listMaterials,
  missingMaterials,
  syncOwnedMaterials,
} from './sync';

const INSTALLED = 3;

export function materialsHandlers({ windows }: Pick<Shell, 'windows'>): HandlersOf<'materials'> {
  function tellWindows(): void {
    for (const window of windows.list())
      if (!window.hidden) push(window, 'materials.onFetched', null);
  }
  // `whenSkillIsStored` holds a single listener, so calling `materialsHandlers` again would
  // replace this one.
  whenSkillIsStored(tellWindows);
  onPackProgress(({ stage }) => {
    if (stage === INSTALLED) tellWindows();
  });
  return {
    list: listMaterials,
    // With `downloads`, the list is made after the attempt, so it names what is still missing
    // then.
    async missing(chosen, downloads) {
      if (downloads) await ensureMaterials(chosen);
      return missingMaterials(chosen);
    },
    sync: (options) => syncOwnedMaterials({ force: options?.force === true }),
    checkUpdates: checkContentUpdates,
    // The empty selection means the default provider and model. A model with no known context
    // window is measured against 32,000 tokens.
    hasRoomForSkill(context) {
      const target = resolveByokTarget(loadAiConfig(), {});
      // If no model can be asked, the question fails with a message of its own.
      return target.error !== undefined || hasRoomForSkill(context, target.contextWindow);
    },
  };
}
