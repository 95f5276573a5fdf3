/*
 * Checks the wording of the question an asker sees before ending a topic. The first table covers
 * withdrawing, where the text names the refund, and the second covers closing, where it must not
 * promise one. Both compare fragments, so the rest of the wording can change freely.
 */
import type { ConsultDetail, ConsultResponse } from '@vondrel/bridge';
import { expect, test } from 'vitest';
import { endingQuestion } from './ending';

const ME = '1';
/**
 * The author is user 2 and so not ME, which makes this an answer by someone else unless the part
 * overrides it.
 */
const answer = (part: Partial<ConsultResponse> = {}) => ({ userId: 2, ...part }) as ConsultResponse;
/**
 * Without further arguments the responses are an empty list, not a missing one. The case with
 * responseCount below covers the missing list.
 */
const topic = (consultFee: number, ...responses: ConsultResponse[]) =>
  ({ consultation: { consultFee, title: '今年换工作' }, responses }) as ConsultDetail;

test.each([
  [topic(0, answer()), ['不涉及Vond币']],
  [topic(400), ['暂无他人回应', '400 Vond币将全额退回']],
  [topic(400, answer({ userId: 1 }), answer({ deleted: true })), ['400 Vond币将全额退回']],
  [topic(400, answer(), answer()), ['2 条回应但尚未确认', '50%（200 Vond币）退回给你']],
  [topic(400, answer({ recognition: 'NOT_APPROVED' })), ['1 条回应，都没有获得认可', '50%（200']],
  [topic(101, answer()), ['50%（约 51 Vond币）退回给你']],
  [
    { consultation: { consultFee: 400, responseCount: 2 } } as ConsultDetail,
    ['2 条回应但尚未确认', '50%（200 Vond币）退回给你'],
  ],
  [
    topic(400, answer(), answer({ recognition: 'PARTIAL' })),
    ['1 条回应被确认', '400 Vond币按认可度分配', '不再退回给你'],
  ],
])(
  '%#: before a topic is withdrawn, the user learns what happens to the bounty',
  (detail, sentences) => {
    // For a fee of 101 half is 50.5, which is rounded up to 51 and marked with "约". An own answer
    // and a deleted one leave no other responders, so that case expects the full refund.
    const question = endingQuestion('cancel', detail, ME);
    for (const sentence of sentences) expect(question).toContain(sentence);
  },
);

// How the service settles a topic that is ended early is not known here.
test.each([
  [topic(0, answer()), '不涉及Vond币'],
  [topic(400), '不一定退回'],
  [topic(400, answer({ recognition: 'PARTIAL' })), '已有 1 条回应被确认'],
])('%#: before a topic ends, no refund is promised', (detail, sentence) => {
  const question = endingQuestion('close', detail, ME);
  expect(question).toContain(sentence);
  expect(question).toContain('「今年换工作」');
  expect(question).not.toMatch(/全额|50%/);
});
