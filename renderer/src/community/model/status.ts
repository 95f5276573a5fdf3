/*
 * Turns the numeric status of a topic into texts, badge styles and rules about what a user may do.
 * One table holds the text, the style and whether the topic has ended, and the lookups read from
 * it. The status of a user's own response builds on these lookups and adds the recognition.
 */
import type { MyResponse, Recognition } from '@vondrel/bridge';

/** The status codes of a topic. */
export const CONSULT_STATUS = {
  PENDING_REVIEW: 1,
  WAITING: 2,
  RESPONDED: 3,
  COMPLETED: 4,
  EXPIRED: 5,
  /** Somebody other than the asker cancelled it. */
  CANCELLED: 6,
  IN_DISPUTE: 7,
  /** The asker took it back. */
  WITHDRAWN: 8,
} as const;

/** The colour of a badge; the empty text means neutral. */
export type StatusStyle =
  | 'pending'
  | 'waiting'
  | 'done'
  | 'cancelled'
  | 'approved'
  | 'partial'
  | 'rejected'
  | '';

interface StatusRow {
  text: string;
  style: StatusStyle;
  isEnd: boolean;
}

/**
 * The type claims a row for every number, but an unknown code gives undefined, so each lookup
 * supplies its own fallback.
 */
const STATUSES: Readonly<Record<number, StatusRow>> = {
  [CONSULT_STATUS.PENDING_REVIEW]: { text: '审核中', style: 'pending', isEnd: false },
  [CONSULT_STATUS.WAITING]: { text: '等待回应', style: 'waiting', isEnd: false },
  [CONSULT_STATUS.RESPONDED]: { text: '已回应', style: '', isEnd: false },
  [CONSULT_STATUS.COMPLETED]: { text: '已完成', style: 'done', isEnd: true },
  [CONSULT_STATUS.EXPIRED]: { text: '已过期', style: 'cancelled', isEnd: true },
  [CONSULT_STATUS.CANCELLED]: { text: '已取消', style: 'cancelled', isEnd: true },
  [CONSULT_STATUS.IN_DISPUTE]: { text: '纠纷处理中', style: '', isEnd: false },
  [CONSULT_STATUS.WITHDRAWN]: { text: '已撤销', style: 'cancelled', isEnd: true },
};

/**
 * A missing status counts as 0, which has no row, so without a description the result is empty.
 */
export const consultStatusText = (status = 0, statusDesc = ''): string =>
  statusDesc || (STATUSES[status]?.text ?? '');

export const consultStatusClass = (status = 0): StatusStyle => STATUSES[status]?.style ?? '';

/**
 * An unknown code counts as not ended.
 */
export const isTerminalConsultStatus = (status = 0): boolean => STATUSES[status]?.isEnd ?? false;

export const isOpenStatus = (status = 0): boolean =>
  status === CONSULT_STATUS.WAITING || status === CONSULT_STATUS.RESPONDED;

type Judged = Pick<MyResponse, 'isCompleted' | 'consultStatus'>;

/**
 * A completed response never matches, even if its topic has expired since.
 */
const isEndedWithoutRecognition = ({ isCompleted, consultStatus }: Judged): boolean =>
  !isCompleted && isTerminalConsultStatus(consultStatus);

/**
 * Allows the codes 1, 2 and 3, and only for the asker. Leaving out isAsker means no.
 */
export const canWithdrawTopic = (status = 0, isAsker = false): boolean =>
  isAsker && (status === CONSULT_STATUS.PENDING_REVIEW || isOpenStatus(status));

/**
 * Both ids must be present. They are compared as texts, so a numeric id has to be converted before
 * the call.
 */
export const canReportUser = (myUserId?: string, targetUserId?: string): boolean =>
  Boolean(myUserId && targetUserId) && myUserId !== targetUserId;

const RECOGNIZED: Readonly<Record<Recognition, { label: string; cls: StatusStyle }>> = {
  APPROVED: { label: '已认可', cls: 'approved' },
  PARTIAL: { label: '部分认可', cls: 'partial' },
  NOT_APPROVED: { label: '不认可', cls: 'rejected' },
};

type MyStatus = Judged &
  Pick<MyResponse, 'consultStatusDesc' | 'consultMode' | 'recognition' | 'recognitionDesc'>;

/** The status of one of the user's own responses. */
export function myResponseStatusInfo(row: MyStatus): { label: string; cls: StatusStyle } {
  // Must come before the next check, which would otherwise show an uncompleted response as pending
  // although its topic is over.
  if (isEndedWithoutRecognition(row)) {
    const label = consultStatusText(row.consultStatus, row.consultStatusDesc) || '已结束';
    return { label, cls: 'cancelled' };
  }
  // The topic still runs, so a free discussion points to tips and other modes wait for
  // confirmation.
  if (!row.isCompleted) {
    const isFree = row.consultMode === 'FREE_DISCUSSION';
    return { label: isFree ? '打赏收益' : '待确认', cls: 'pending' };
  }
  const known = row.recognition && RECOGNIZED[row.recognition];
  // A completed response without a known recognition falls back to the service's description, then
  // to "已完成", in the approved style.
  return known || { label: row.recognitionDesc || '已完成', cls: 'approved' };
}
