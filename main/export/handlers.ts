import type { Shell } from '@vondrel/shell';
import type { HandlersOf } from '../lib/handlersOf';

export function exportHandlers(shell: Shell): HandlersOf<'export'> {
  return {
    run: {
      fromPage: async ({ window }, request) => {
        if (!window) return { ok: false, error: '窗口不可用' };
        // Loaded only when needed, to keep the start of the application fast.
        const { runExport } = await import('./runExport');
        return runExport(shell, window, request);
      },
    },
  };
}
