import type { NotificationItem } from '@vondrel/bridge';

const ABOUT_TOPICS = ['STUDY_CONSULTATION', 'STUDY_RESPONSE', 'CONSULT'];

/** The number of the topic that a message is about; empty for any other message. */
export function topicOf({ refType = '', refId, extrasJson }: NotificationItem): string {
  if (!ABOUT_TOPICS.includes(refType)) return '';
  return String(consultNoOf(extrasJson) || refId || '');
}

function consultNoOf(extrasJson = ''): string | number | undefined {
  try {
    return (JSON.parse(extrasJson) as { consultNo?: string | number } | null)?.consultNo;
  } catch {
    return undefined;
  }
}
