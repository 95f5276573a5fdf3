import { useEffect, useState } from 'react';
import { useReadApp } from '../../app';
import { useArchiveChange } from '../../lib/useArchiveChange';
import { useDialog } from '../../ui/DialogProvider';
import { type BoundCases, createBoundCases } from '../cases/boundCases';
import type { CaseCtx } from '../cases/caseCtx';
import { type Conversation, createConversation } from './conversation';

interface FaceOptions {
  /** How many cases it shows. */
  caseLimit?: number;
  firstCase?: CaseCtx;
  compactsAfterStop?: boolean;
  reportsTimes?: boolean;
}

/**
 * A conversation for as long as its face is there, about persons as the archive knows them. An answer
 * that runs when the face goes is kept as far as it is.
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
  useEffect(() => () => void talk.conversation.leave(), [talk]);
  // Also of this window: the end of an answer beside a board is stored when the study page is there already.
  useArchiveChange(['chats'], ({ uids }) => {
    void (uids ? talk.conversation.catchUp() : talk.conversation.moveOver());
  });
  useArchiveChange(['persons'], (news) => void talk.cases.renew(news));
  return talk;
}
