import type { ConsultDetail, ConsultResponse } from '@vondrel/bridge';
import { coinsText } from './texts';

/** What decides how the bounty of a topic is shared when it ends. */
interface Standing {
  /** The bounty in coins; 0 for a free topic. */
  fee: number;
  recognizedCount: number;
  otherResponders: number;
  /** The asker has judged all of them. */
  isJudged: boolean;
}

const isRecognized = ({ recognition }: ConsultResponse) =>
  recognition === 'APPROVED' || recognition === 'PARTIAL';

function standingOf({ consultation, responses }: ConsultDetail, myUserId: string): Standing {
  const { consultFee: fee = 0, responseCount = 0 } = consultation;
  // The service may leave out the answers, but their number still tells whether there are any.
  if (!responses)
    return { fee, recognizedCount: 0, otherResponders: responseCount, isJudged: false };
  const others = responses.filter(
    ({ parentResponseId, userId, pendingAudit, deleted }) =>
      !parentResponseId && String(userId) !== myUserId && !pendingAudit && !deleted,
  );
  return {
    fee,
    recognizedCount: responses.filter(isRecognized).length,
    otherResponders: others.length,
    isJudged: others.every(({ recognition }) => recognition),
  };
}

const FREE = '本话题为免费话题，不涉及Vond币';

function withdrawConfirmText(standing: Standing): string {
  const { fee, recognizedCount, otherResponders, isJudged } = standing;
  if (fee === 0) return `${FREE}。撤回后将不再展示在广场，用户无法继续回应。确认撤回？`;
  const end = '撤回后不可恢复，确认撤回？';
  if (recognizedCount > 0) {
    return `已有 ${recognizedCount} 条回应被确认。撤回将视同结束话题：赏金 ${coinsText(fee)}按认可度分配给已确认的回应者，不再退回给你。${end}`;
  }
  if (otherResponders > 0) {
    const half = `${fee % 2 === 0 ? '' : '约 '}${coinsText(Math.ceil(fee / 2))}`;
    return `本话题已有 ${otherResponders} 条回应${isJudged ? '，都没有获得认可' : '但尚未确认'}。撤回后将按到期规则结算：赏金的 50%（${half}）退回给你，另 50% 作为回应者奖励与平台服务费。${end}`;
  }
  return `本话题暂无他人回应，撤回后赏金 ${coinsText(fee)}将全额退回。${end}`;
}

/** Promises no amounts: only the service knows how it settles a topic that is ended early. */
function closeConfirmText({ fee, recognizedCount }: Standing): string {
  if (fee === 0) return `${FREE}。结束后话题不再接受新的回应。确定结束吗？`;
  const known = recognizedCount > 0 ? `已有 ${recognizedCount} 条回应被确认。` : '';
  return `${known}结束话题后将统一结算已确认回应的分红，话题不再接受新的回应。赏金 ${coinsText(fee)}按平台规则结算，不一定退回。确定结束吗？`;
}

/** The ways in which an asker can end a topic. */
export const ENDINGS = {
  close: { title: '结束话题', textOf: closeConfirmText },
  cancel: { title: '撤回话题', textOf: withdrawConfirmText },
} as const;

/** The question before a topic ends. It says what would happen to the bounty now, and names it. */
export const endingQuestion = (
  ending: keyof typeof ENDINGS,
  detail: ConsultDetail,
  myUserId: string,
): string =>
  `${ENDINGS[ending].textOf(standingOf(detail, myUserId))}\n\n「${detail.consultation.title}」`;
