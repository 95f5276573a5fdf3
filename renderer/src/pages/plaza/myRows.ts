/*
 * Brings the user's topics and their responses into one row shape, so that a single list can show
 * both. myRows maps each kind with its own function, which fills gaps with defaults, and then
 * sorts the joined rows by time.
 */
import type { Consultation, MyResponse } from '@vondrel/bridge';
import {
  consultStatusClass,
  consultStatusText,
  CONSULT_STATUS,
  isTerminalConsultStatus,
  myResponseStatusInfo,
  type StatusStyle,
} from '../../community/model/status';

/** A topic that the user asked, or one that they answered. */
export interface MyRow {
  /**
   * The prefix keeps the two kinds apart: a topic 12 gives a-12 and a response 12 gives r-12.
   */
  key: string;
  role: 'asked' | 'responded';
  consultNo: string;
  title: string;
  field: string;
  fee: number;
  status: number;
  statusText: string;
  statusStyle: StatusStyle;
  isDone: boolean;
  responseCount: number;
  time: string;
}

function askedRow(topic: Consultation): MyRow {
  // A missing status counts as 0 here, once, so that text, style and isDone agree.
  const { consultNo, title, status = 0 } = topic;
  return {
    key: `a-${consultNo}`,
    role: 'asked',
    consultNo,
    title,
    field: topic.studyFieldDesc ?? '',
    fee: topic.consultFee ?? 0,
    status,
    statusText: consultStatusText(status, topic.statusDesc),
    statusStyle: consultStatusClass(status),
    isDone: isTerminalConsultStatus(status),
    responseCount: topic.responseCount ?? 0,
    time: topic.publishTime || topic.createTime || '',
  };
}

function respondedRow(response: MyResponse): MyRow {
  const { consultNo, consultStatus, isCompleted } = response;
  const { label, cls } = myResponseStatusInfo(response);
  // Without a consultStatus, the status follows from isCompleted: 1 gives COMPLETED, anything else
  // RESPONDED. The row is done if either the response or its topic is.
  return {
    key: `r-${response.responseNo || response.responseId}`,
    role: 'responded',
    consultNo,
    title: response.consultTitle ?? '',
    field: response.studyFieldDesc ?? '',
    fee: response.consultFee ?? 0,
    status:
      consultStatus ?? (isCompleted === 1 ? CONSULT_STATUS.COMPLETED : CONSULT_STATUS.RESPONDED),
    statusText: label,
    statusStyle: cls,
    isDone: Boolean(isCompleted) || isTerminalConsultStatus(consultStatus),
    responseCount: response.responseCount ?? 0,
    time: response.createTime,
  };
}

/** The newest first. */
export function myRows(topics: readonly Consultation[], responses: readonly MyResponse[]): MyRow[] {
  const rows = [...topics.map(askedRow), ...responses.map(respondedRow)];
  // Compares the times as text, which is right only while both sources write them in the same
  // format.
  return rows.sort((one, next) => (one.time < next.time ? 1 : one.time > next.time ? -1 : 0));
}
