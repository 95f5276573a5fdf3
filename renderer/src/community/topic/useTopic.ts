import type { ConsultDetail } from '@vondrel/bridge';
import { useRef } from 'react';
import { useApp, useOnline } from '../../app';
import { needsLogin } from '../../lib/serviceFailures';
import { useAskLogin } from '../useAskLogin';

interface Topic {
  detail: ConsultDetail;
  /** The coins that the asker got in tips for the question; undefined if it couldn't be read. */
  askerTipTotal?: number;
  /** The account that has read it; undefined without a login. */
  reader?: string | undefined;
}

/**
 * Reads a topic. The old data stays visible until the next answer has come, also behind the login
 * dialog if the login has expired. Another account doesn't keep them if it can't read the topic.
 */
export function useTopic(consultNo: string) {
  const askLogin = useAskLogin();
  const uid = useApp((app) => app.user?.uid);
  /** If a login doesn't help, the dialog must not open again and again. The page offers it then. */
  const hasAsked = useRef(false);
  const read = async () => {
    const topic = await readTopic(consultNo);
    hasAsked.current = false;
    return { ...topic, reader: uid };
  };
  const { value, error, reload, onLogin } = useOnline(read, [consultNo, uid], {
    keepsOld: 'afterFailure',
    onFailure: (failure) => {
      if (!needsLogin(failure) || hasAsked.current) return;
      hasAsked.current = true;
      askLogin();
    },
  });
  const isOthers = error !== '' && uid && value?.reader && value.reader !== uid;
  const { detail = null, askerTipTotal } = (isOthers ? undefined : value) ?? {};
  return { detail, askerTipTotal, error, reload, onLogin };
}

async function readTopic(consultNo: string): Promise<Topic> {
  const [detail, tips] = await Promise.all([
    desk.community.detail(consultNo),
    desk.community.tipsByConsult(consultNo).catch(() => undefined),
  ]);
  const askerTipTotal = tips?.reduce((sum, { amount = 0 }) => sum + amount, 0);
  return { detail, askerTipTotal };
}
