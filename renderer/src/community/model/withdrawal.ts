/*
 * Gathers from a topic's responses the facts on which the question before a withdrawal depends.
 */
import type { ConsultDetail, ConsultResponse } from '@vondrel/bridge';
import { withdrawConfirmText } from './status';

/**
 * NOT_APPROVED and a missing recognition both count as not recognized.
 */
const isRecognized = ({ recognition }: ConsultResponse) =>
  recognition === 'APPROVED' || recognition === 'PARTIAL';

/** The question before a withdrawal. It says what would happen to the bounty now. */
export function withdrawalQuestion(
  { consultation, responses = [] }: ConsultDetail,
  myUserId: string,
): string {
  // Counts top-level answers by other people that are approved for display and not deleted. The
  // user's own answers and nested replies don't count.
  const others = responses.filter(
    ({ parentResponseId, userId, pendingAudit, deleted }) =>
      !parentResponseId && String(userId) !== myUserId && !pendingAudit && !deleted,
  );
  return withdrawConfirmText({
    isPaid: (consultation.consultFee ?? 0) > 0,
    recognizedCount: responses.filter(isRecognized).length,
    otherResponders: others.length,
  });
}
