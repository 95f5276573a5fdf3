import type { ConsultDetail, ConsultResponse } from '@vondrel/bridge';
import { withdrawConfirmText } from './status';

const isRecognized = ({ recognition }: ConsultResponse) =>
  recognition === 'APPROVED' || recognition === 'PARTIAL';

/** Says what becomes of the bounty when this topic is taken back now. */
export function withdrawalQuestion(
  { consultation, responses = [] }: ConsultDetail,
  myUserId: string,
): string {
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
