import { type ConsultDetail, errMsg } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useApp } from '../../app';
import { needsLogin } from '../../lib/serviceFailures';
import { useAskLogin } from '../useAskLogin';

interface Topic {
  detail: ConsultDetail | null;
  /** The coins that the asker got in tips for the question. */
  askerTipTotal: number;
  /** Why the topic couldn't be read. */
  error: string;
  reload: () => void;
}

/** Reads a topic. The old data stays visible until the next answer has come. */
export function useTopic(consultNo: string, onBack: () => void): Topic {
  const uid = useApp((app) => app.user?.uid);
  const askLogin = useAskLogin();
  const [topic, setTopic] = useState<Omit<Topic, 'reload'>>({
    detail: null,
    askerTipTotal: 0,
    error: '',
  });
  const latest = useRef<symbol>(undefined);

  const reload = () => {
    const run = Symbol('run');
    latest.current = run;
    const fail = (failure: unknown) => {
      if (run !== latest.current) return;
      if (!needsLogin(failure)) return setTopic((now) => ({ ...now, error: errMsg(failure) }));
      askLogin();
      onBack();
    };
    readTopic(consultNo).then((answer) => {
      if (run === latest.current) setTopic(answer);
    }, fail);
  };

  const load = useEffectEvent(reload);
  useEffect(() => {
    load();
    return () => {
      latest.current = undefined;
    };
  }, [consultNo, uid]);
  return { ...topic, reload };
}

async function readTopic(consultNo: string): Promise<Omit<Topic, 'reload'>> {
  const [detail, tips] = await Promise.all([
    desk.community.detail(consultNo),
    desk.community.tipsByConsult(consultNo).catch(() => null),
  ]);
  const askerTipTotal = (tips ?? []).reduce((sum, { amount = 0 }) => sum + amount, 0);
  return { detail, askerTipTotal, error: '' };
}
