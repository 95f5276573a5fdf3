import { useApp } from '../app';
import { useOneAtATime } from '../lib/useOneAtATime';
import { confirmPresent } from '../ui/confirmPresent';
import { useDialog } from '../ui/DialogProvider';
import { ENDINGS, endingQuestion } from './model/ending';
import { useTellFailure } from './useTellFailure';

/**
 * Ends or withdraws a topic. What happens to the bounty depends on the answers so far, and the page
 * may be out of date. So the topic is read again before the user is asked.
 */
export function useEnding(reload: () => void) {
  const uid = useApp((app) => app.user?.uid ?? '');
  const { confirm } = useDialog();
  const tellFailure = useTellFailure();
  const endOne = useOneAtATime();
  const { community } = desk.as(uid);
  return (ending: keyof typeof ENDINGS, consultNo: string) =>
    endOne(async () => {
      const read = async () => endingQuestion(ending, await community.detail(consultNo), uid);
      const ask = (question: string) => confirm(question, ENDINGS[ending].title);
      try {
        if (await confirmPresent(await read(), read, ask)) {
          await community[ending]({ consultNo });
        }
      } catch (failure) {
        await tellFailure(failure);
      }
      reload();
    });
}
