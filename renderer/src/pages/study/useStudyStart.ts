import { useEffect, useEffectEvent, useState } from 'react';
import { type StudyIntent, useActions, useReadApp } from '../../app';
import type { BoundCases } from '../../study/cases/boundCases';
import { caseOfPerson } from '../../study/cases/makeCase';
import type { Conversation } from '../../study/conversation/conversation';

/** What another page hands over; it is there from the first drawing on. */
export function useHandedOver(): StudyIntent | null {
  const readApp = useReadApp();
  return useState(() => readApp().studyIntent)[0];
}

interface Start {
  intent: StudyIntent | null;
  conversation: Conversation;
  cases: BoundCases;
}

/** The page begins with what it was handed, or else with the latest conversation. */
export function useStudyStart({ intent, conversation, cases }: Start): void {
  const { setStudyIntent } = useActions();
  const readApp = useReadApp();

  async function bindPerson(uid: string): Promise<void> {
    const row = await desk.db.getPerson(uid).catch(() => null);
    if (row) cases.change({ cases: [caseOfPerson(row, 'ziwei', readApp())], isReferenced: true });
  }
  /** Unless the user has begun something else by then. */
  function openLatest(): void {
    const bound = cases.get();
    const latest = desk.chatHistory.list(1, 'study').then(
      ([row]) => row?.id,
      () => undefined,
    );
    void conversation.open(latest, () => cases.get() === bound);
  }

  const start = useEffectEvent(() => {
    if (!intent) return openLatest();
    setStudyIntent(null);
    const { personUid, chartCtx } = intent;
    if (personUid && !chartCtx) void bindPerson(personUid);
  });
  useEffect(() => start(), []);
}
