import { errMsg } from '@vondrel/bridge';
import { useDialog } from '../../ui/DialogProvider';
import { useLoading } from '../../ui/useLoading';
import { askAddress } from './askAddress';
import { useSettingsLink } from './useSettingsLink';

// Without an answer the question is sent, and the main process refuses it if it has to.
const find = () => desk.byok.providerToAgree().catch(() => null);

/**
 * Every question to the AI goes through the returned function. It runs `send` at once, so that the
 * question belongs to the chart that is on screen. Only if the question would go to an address to
 * which the user has not agreed, it asks first.
 */
export function useMayAsk(): (send: () => void) => void {
  const { alert, ask } = useDialog();
  const openSettings = useSettingsLink();
  const { value: isMissing, reload } = useLoading(async () => (await find()) !== null, [], {
    subjects: ['settings'],
  });

  async function askFirst(send: () => void): Promise<void> {
    // The user may have agreed in another window.
    const provider = await find();
    const answer = provider ? await askAddress(ask, provider) : 'agree';
    if (answer === 'look') openSettings?.();
    if (answer !== 'agree') return;
    try {
      if (provider) await desk.byok.agree(provider.id, provider.baseUrl);
    } catch (error) {
      await alert(`提问没有发出：${errMsg(error)}`);
      return;
    }
    void reload();
    send();
  }
  return (send) => (isMissing ? void askFirst(send) : send());
}
