import { errMsg, type OkResult } from '@vondrel/bridge';
import { useDialog } from '../DialogProvider';
import { isLeaving, markLeaving } from './leaving';

/**
 * Moves tabs to other windows. `letGo` removes a tab here only after the other window has taken it.
 */
export function useHandOver(letGo: (id: string) => void) {
  const { alert } = useDialog();
  return {
    /** `what` names the failure, as in 弹出失败. */
    handOver: async (id: string, what: string, ask: () => Promise<OkResult>): Promise<void> => {
      // The window takes a moment to open, and the user may try again meanwhile.
      if (isLeaving(id)) return;
      const stay = markLeaving(id);
      const failure = await ask().then(
        (answer) => (answer.ok ? null : answer.error || '未知错误'),
        (error: unknown) => errMsg(error),
      );
      stay();
      if (failure === null) letGo(id);
      else await alert(`${what}失败：${failure}`);
    },
  };
}
