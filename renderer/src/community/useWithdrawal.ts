import { useRef } from 'react';
import { useApp } from '../app';
import { confirmPresent } from '../ui/confirmPresent';
import { useDialog } from '../ui/DialogProvider';
import { withdrawalQuestion } from './model/withdrawal';
import { useTellFailure } from './useTellFailure';

/**
 * Withdraws a topic. What happens to the bounty depends on the answers so far, and the page may be
 * out of date. So the topic is read again before the user is asked.
 */
export function useWithdrawal(reload: () => void) {
  const uid = useApp((app) => app.user?.uid ?? '');
  const { confirm } = useDialog();
  const tellFailure = useTellFailure();
  const isAsking = useRef(false);
  return async (consultNo: string): Promise<void> => {
    if (isAsking.current) return;
    isAsking.current = true;
    try {
      const read = async () => withdrawalQuestion(await desk.community.detail(consultNo), uid);
      if (await confirmPresent(await read(), read, (question) => confirm(question, '撤回话题')))
        await desk.community.cancel({ consultNo });
    } catch (failure) {
      await tellFailure(failure);
    }
    reload();
    isAsking.current = false;
  };
}
