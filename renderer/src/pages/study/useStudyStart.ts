import { useEffect, useEffectEvent, useState } from 'react';
import { type StudyIntent, useActions, useReadApp } from '../../app';
import type { BoundCases } from '../../study/cases/boundCases';
import { caseOfPerson } from '../../study/cases/makeCase';
import type { Conversation } from '../../study/conversation/conversation';
import { addRefBook } from '../../study/materials/refBooks';
import type { MaterialChoice } from '../../study/materials/useMaterialChoice';

/** What another page hands over; it is there from the first drawing on. */
export function useHandedOver(): StudyIntent | null {
  const readApp = useReadApp();
  return useState(() => readApp().studyIntent)[0];
}

interface Start {
  intent: StudyIntent | null;
  conversation: Conversation;
  cases: BoundCases;
  materials: MaterialChoice;
}

/** The page begins with what it was handed, or else with the latest conversation. */
export function useStudyStart({ intent, conversation, cases, materials }: Start): void {
  const { setStudyIntent } = useActions();
  const readApp = useReadApp();

  async function bindPerson(uid: string): Promise<void> {
    const row = await desk.db.getPerson(uid).catch(() => null);
    if (row) cases.change({ cases: [caseOfPerson(row, 'ziwei', readApp())], isReferenced: true });
  }
  async function openLatest(): Promise<void> {
    const [latest] = await desk.chatHistory.list(1, 'study').catch(() => []);
    // The first question may have been quicker.
    if (latest && conversation.get().bubbles.length === 0) await conversation.open(latest.id);
  }

  const start = useEffectEvent(() => {
    if (!intent) return void openLatest();
    setStudyIntent(null);
    const { skillId, customSkillId, bookId, bookName, personUid, chartCtx, docText } = intent;
    if (skillId) materials.setSkillChoice({ official: skillId });
    if (customSkillId !== undefined) materials.setSkillChoice({ custom: customSkillId });
    if (bookId && bookName) {
      materials.setBooks(addRefBook(materials.books, { assetId: bookId, name: bookName }));
    }
    if (personUid && !chartCtx) void bindPerson(personUid);
    if (docText) conversation.setDisclaimer(`已附知识原文（${docText.length} 字）`);
  });
  useEffect(() => start(), []);
}
