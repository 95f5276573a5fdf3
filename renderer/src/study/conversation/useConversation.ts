import { useEffect, useState } from 'react';
import { useReadApp } from '../../app';
import { useArchiveChange } from '../../lib/useArchiveChange';
import { useDialog } from '../../ui/DialogProvider';
import { type BoundCases, createBoundCases } from '../cases/boundCases';
import type { CaseCtx } from '../cases/caseCtx';
import { type Conversation, createConversation } from './conversation';

interface FaceOptions {
  /** The number of cases that the component shows. */
  caseLimit?: number;
  firstCase?: CaseCtx;
  compactsAfterStop?: boolean;
  reportsTimes?: boolean;
}

/**
 * A conversation that exists as long as its component and follows changes of persons in the
 * archive. When the component is removed, a running answer goes on in the main process.
 */
export function useConversation({ caseLimit, firstCase, ...options }: FaceOptions): {
  conversation: Conversation;
  cases: BoundCases;
} {
  const readApp = useReadApp();
  const { alert } = useDialog();
  const [talk] = useState(() => {
    const cases = createBoundCases(readApp, caseLimit);
    if (firstCase) cases.change({ cases: [firstCase] });
    const conversation = createConversation({
      ...options,
      cases,
      readSettings: () => readApp().settings,
      tell: (text) => void alert(text),
    });
    return { conversation, cases };
  });
  useEffect(() => () => talk.conversation.leave(), [talk]);
  useArchiveChange(['chats'], () => void talk.conversation.catchUp());
  useArchiveChange(['persons'], (news) => void talk.cases.renew(news));
  return talk;
}
