import type { ConsultDetail } from '@vondrel/bridge';
import { useOnline } from '../../app';
import { needsLogin } from '../../lib/serviceFailures';
import { useAskLogin } from '../useAskLogin';

interface Topic {
  detail: ConsultDetail;
  /** The coins that the asker got in tips for the question; undefined if it couldn't be read. */
  askerTipTotal?: number;
}

/**
 * Reads a topic. The old data stays visible until the next answer has come, also behind the login
 * dialog if the login has expired.
 */
export function useTopic(consultNo: string) {
  const askLogin = useAskLogin();
  const { value, error, reload } = useOnline(() => readTopic(consultNo), [consultNo], {
    keepsOld: 'afterFailure',
    onFailure: (failure) => {
      if (needsLogin(failure)) askLogin();
    },
  });
  return { detail: value?.detail ?? null, askerTipTotal: value?.askerTipTotal, error, reload };
}

async function readTopic(consultNo: string): Promise<Topic> {
  const [detail, tips] = await Promise.all([
    desk.community.detail(consultNo),
    desk.community.tipsByConsult(consultNo).catch(() => undefined),
  ]);
  const askerTipTotal = tips?.reduce((sum, { amount = 0 }) => sum + amount, 0);
  return { detail, askerTipTotal };
}
